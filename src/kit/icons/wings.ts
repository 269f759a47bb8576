/** The product's mark: four wings around one centre, each of two strokes that meet at its tips. */
export const WINGS_CANVAS = { width: 1455, height: 1000 };

export const wings = [
  { corner: "tl", lead: "M690 424 C570 150 350 40 100 62", trail: "M690 424 C430 456 160 360 100 62" },
  { corner: "tr", lead: "M765 424 C885 150 1105 40 1355 62", trail: "M765 424 C1025 456 1295 360 1355 62" },
  { corner: "br", lead: "M770 466 C950 458 1150 520 1190 756", trail: "M770 466 C815 680 980 780 1190 756" },
  { corner: "bl", lead: "M685 466 C505 458 305 520 265 756", trail: "M685 466 C640 680 475 780 265 756" },
] as const;
