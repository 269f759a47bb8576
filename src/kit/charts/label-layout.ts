const LONGEST_LABEL = 18;

/** About how wide a text is drawn in a chart. Chinese and Japanese letters are as wide as they are high. */
export const labelWidth = (text: string): number =>
  [...text].reduce((width, letter) => width + (letter < "\u3000" ? 6.5 : 11), 0);

/**
 * Which categories get their label: as many as fit, evenly spread, and always the first and the last. Where some have
 * none, each that is far enough from the one before.
 */
export function labelledIndexes(labels: readonly string[], width: number): number[] {
  const last = labels.length - 1;
  const room = labels.reduce((most, label) => Math.max(most, labelWidth(cutLabel(label))), 0) + 16;
  const every = Math.max(1, Math.ceil(room / (width / labels.length)));
  if (labels.includes("")) {
    const shown: number[] = [];
    for (const [at, label] of labels.entries()) if (label && at - (shown.at(-1) ?? -every) >= every) shown.push(at);
    return shown;
  }
  return labels.flatMap((_, at) => (at === 0 || at === last || (at % every === 0 && last - at >= every) ? at : []));
}

export const cutLabel = (label: string, letters = LONGEST_LABEL): string =>
  label.length > letters ? `${label.slice(0, Math.max(1, letters - 1))}…` : label;
