import type { ReactNode } from "react";
import { cn } from "../cn";

type Text = string | false | null | undefined;

/** The question, or what a step does, and below it what follows from that: as `sentences`, but with a line for each. */
export function sentenceList(first: Text, ...others: Text[]): ReactNode {
  const lines = others.filter((text) => !!text);
  if (!lines.length) return first;
  return (
    <div className="tw:flex tw:flex-col tw:gap-1">
      {first && <p>{first}</p>}
      <ul className={cn("tw:flex tw:flex-col tw:gap-1", lines.length > 1 && "tw:list-disc tw:pl-5")}>
        {lines.map((text) => (
          <li key={String(text)}>{text}</li>
        ))}
      </ul>
    </div>
  );
}
