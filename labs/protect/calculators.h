// One calculation of each PROTECT calculator, from its first question to its result file.
#pragma once

class Tool;

void PROT_XRAYS(Tool &tool, bool scattered);
void PROT_BRM_STRAIGHT(Tool &tool);
void PROT_BRM_SCATTER(Tool &tool);
void PROT_G(Tool &tool); // calculates again and again, until EXIT
