#include "labs/shared/substances.h"

const std::vector<std::string> substanceItems = {
    " №  name(engl) [g/cm^3]", "-----------------------", " 1- air        0.00129 ", " 2- water        1.00  ",
    " 3- concrete     2.35  ", " 4- polyethylene 0.92  ", " 5- glass        2.50  ", " 6- NAI          3.667 ",
    " 7- CSI          4.51  ", " 8- wood         0,60  ", " 9- bone         1.50  ", "10- vacuum     0.000001",
    "11- beryllium    1.848 ", "12- carbon       2.265 ", "13- aluminum     2.7   ", "14- silicon      2.33  ",
    "15- titanium     4.5   ", "16- iron         7.87  ", "17- copper       8.93  ", "18- molybdenum  10.22  ",
    "19- silver      10.50  ", "20- tin          7.31  ", "21- lanthanum    6.154 ", "22- tangsten    19.30  ",
    "23- gold        19.32  ", "24- lead        11.34  ", "25- uranium     18.95  ",
};

std::string substanceName(int NB) { return substanceItems.at(std::size_t(NB) + 1).substr(4, 10); }
