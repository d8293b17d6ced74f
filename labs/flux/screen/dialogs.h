#pragma once

/// Asks by how much the response function enlarges what lies below its peaks: 1 to 1000.
double DLGFLUXCOMPRUN(double Comp_Inc);
