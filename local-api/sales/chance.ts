/** Dice that fall the same way for the same seed. */
export function chanceOf(seed: number) {
  let state = seed;
  function next(): number {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  }
  return {
    next,
    is: (share: number) => next() < share,
    /** A whole number from `least` up to, but not including, `limit`. */
    between: (least: number, limit: number) => Math.floor(least + next() * (limit - least)),
    oneOf: <Choice>(choices: readonly Choice[]) => choices[Math.floor(next() * choices.length)]!,
    /** The earlier a choice stands, the more often it comes. */
    mostlyFirst: <Choice>(choices: readonly Choice[]) => choices[Math.floor(next() ** 2.5 * choices.length)]!,
  };
}

export type Chance = ReturnType<typeof chanceOf>;
