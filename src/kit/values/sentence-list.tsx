import type { ReactNode } from "react";

/** What follows from a step, such as a postponement: as `sentences`, but with a line for each where there are several. */
export function sentenceList(...texts: (string | false | null | undefined)[]): ReactNode {
  const said = texts.filter((text) => !!text);
  if (said.length < 2) return said[0];
  return (
    <ul className="tw:flex tw:list-disc tw:flex-col tw:gap-1 tw:pl-5">
      {said.map((text) => (
        <li key={String(text)}>{text}</li>
      ))}
    </ul>
  );
}
