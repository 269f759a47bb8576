/** The address of a link that calls somebody. Of "+44 (0)117 496 0142" nobody dials the zero. */
export const callTo = (phone: string): string =>
  `tel:${phone.replace(/^(\+\d+ ?)\(0\)/, "$1").replaceAll(/[^\d+]/g, "")}`;
