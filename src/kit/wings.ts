/** The product's mark: four wings around one centre, each of two strokes that meet at its tips. */
export const WINGS_CANVAS = { width: 1455, height: 1000 };

export const wings = [
  { corner: "tl", lead: "M690 486 C560 180 330 70 90 96", trail: "M690 486 C430 520 150 420 90 96" },
  { corner: "tr", lead: "M765 486 C895 180 1125 70 1365 96", trail: "M765 486 C1025 520 1305 420 1365 96" },
  { corner: "br", lead: "M770 530 C960 520 1180 600 1220 860", trail: "M770 530 C820 760 990 890 1220 860" },
  { corner: "bl", lead: "M685 530 C495 520 275 600 235 860", trail: "M685 530 C635 760 465 890 235 860" },
] as const;
