/** The colours that a zone can have, by the platform's words; legible on paper too. */
export const ZONE_COLOURS: Readonly<Record<string, string>> = {
  blue: "#3b6fe0",
  green: "#2f9e63",
  orange: "#ee7d24",
  pink: "#e35d9e",
  purple: "#8a56d6",
  red: "#d63f45",
  yellow: "#efc12d",
};

export const zoneColour = (colour: string): string => ZONE_COLOURS[colour] ?? "#8b909a";
