import type { ReactNode } from "react";
import { cn } from "../cn";

/** The question, or what a step does, and below it what follows from that: as `sentences`, but with a line for each. */
export function sentenceList(...texts: (string | false | null | undefined)[]): ReactNode {
  const [first, ...others] = texts.filter((text) => !!text);
  if (!others.length) return first;
  return (
    <div className="tw:flex tw:flex-col tw:gap-1">
      <p>{first}</p>
      <ul className={cn("tw:flex tw:flex-col tw:gap-1", others.length > 1 && "tw:list-disc tw:pl-5")}>
        {others.map((text) => (
          <li key={String(text)}>{text}</li>
        ))}
      </ul>
    </div>
  );
}
