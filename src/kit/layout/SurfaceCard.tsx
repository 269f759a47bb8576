/*
 * Draws a framed box as the element that `as` names, and tells what is inside, through a context,
 * that it stands on a card.
 */
import type { ComponentPropsWithRef, ElementType } from "react";
import { cn } from "../cn";
import { NamedItem } from "./NamedItem";
import { OnCardContext } from "./on-card";

/** The plain white card that every framed piece of a page sits on. */
export function SurfaceCard({
  as: Element = "div",
  className,
  ...rest
}: ComponentPropsWithRef<"div"> & { as?: ElementType }) {
  // These two go through `NamedItem`, which gives them an id and passes it down when they have an
  // `aria-label`.
  const isItem = Element === "li" || Element === "article";
  const props = {
    className: cn("tw:min-w-0 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-4 tw:md:p-5", className),
    ...rest,
  };
  return (
    <OnCardContext value={true}>
      {isItem ? <NamedItem as={Element} {...props} /> : <Element {...props} />}
    </OnCardContext>
  );
}
