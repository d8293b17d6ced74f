// The dialogs that ask for the parameters of a BF run. Left without OK, they change nothing. Each writes into the run's
// log what holds now.
#pragma once
#include "labs/bf/task.h"

class Log;

void DLGFNNSWRUN(BeamSource &source);
void CHOO_FN_TIPB(BfTask &task, Log &log);
void CHOO_FN_SUBST(BfTask &task, Log &log);
void CHOO_FN_GEOM(BfTask &task, Log &log);
void CHOO_FN_ZMAX(BfTask &task, Log &log);
void CHOO_FN_NSL(BfTask &task, Log &log);
void CHOO_FN_RMAX(BfTask &task, Log &log);
void CHOO_FN_RDET(BfTask &task, Log &log);
void CHOO_FN_TOCHN(BfTask &task, Log &log);
void FN_CH_MDG(BfTask &task, Log &log);
