// The dialogs that ask for the parameters of an ALBEDO run. Left without OK, they change nothing. Each writes into the
// run's log what holds now.
#pragma once
#include "labs/albedo/task.h"

class Log;
struct SpectrumLook;

void CHOO_ALB_IST(BeamSource &source, const std::filesystem::path &labFolder, Log &log);
void CHOO_ALB_TIPB(AlbedoTask &task, Log &log);
void CHOO_ALB_SUBST(AlbedoTask &task, Random &random, Log &log);
void CHOO_ALB_ZMAX(AlbedoTask &task, Log &log);
void DLGALBEMAXSPRUN(AlbedoTask &task);
void DLGALBEMAXSPDRUN(AlbedoTask &task);
void CHOO_ALB_INTSP(AlbedoTask &task, Log &log);
void CHOO_ALB_TIPSP(SpectrumLook &look, Log &log);
void DLGALBSCALEYRUN(SpectrumLook &look, Log &log);
/// Whether the results are to be saved before a new calculation.
bool DLGALBRESRUN();
