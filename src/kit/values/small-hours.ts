/** When a night is over, in minutes of the next day: until then, people count it as part of the evening before. */
export const SMALL_HOURS = 5 * 60;
