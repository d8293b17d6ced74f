// What an ALBEDO run writes into alb_res.txt.
#pragma once

class AlbedoScores;
class Log;

void reportAlbedo(const AlbedoScores &scores, Log &log);
