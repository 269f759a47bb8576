/*
 * Chooses the grid's columns from the number of cards and the width of the container, not of the
 * page, and gives each card element the same static background. Five cards stand three above two
 * from 560px and on a single line from 1020px.
 */
import { Children, cloneElement, isValidElement, type ReactNode } from "react";
import { cn } from "../cn";
import { STAT_CARD_BG, type StatCardProps } from "../display/StatCard";

/** A row of stat tiles that share the width, on as many lines as it takes. */
export function StatCardsAutoBg({ children, className }: { children?: ReactNode; className?: string }) {
  // `toArray` drops null and false, so a conditional card that is left out doesn't count; a
  // fragment counts as one card.
  const cards = Children.toArray(children);
  // An odd count makes the last card span both columns of the two-column layout, so 3 cards leave
  // no hole.
  const count = cards.length;
  return (
    <div className={cn("tw:@container", className)}>
      <div
        data-card-count={count}
        className={cn(
          "tw:grid tw:grid-cols-1 tw:gap-3 tw:@min-[340px]:grid-cols-2",
          count === 4 && "tw:@min-[820px]:grid-cols-4",
          count === 5 &&
            "tw:@min-[560px]:grid-cols-6 tw:@min-[560px]:*:col-span-2 tw:@min-[560px]:*:nth-[n+4]:col-span-3 tw:@min-[1020px]:grid-cols-5 tw:@min-[1020px]:*:col-span-1 tw:@min-[1020px]:*:nth-[n+4]:col-span-1",
          count !== 4 && count !== 5 && "tw:@min-[560px]:grid-cols-[repeat(auto-fit,minmax(180px,1fr))]",
          count % 2 === 1 && "tw:@max-[559px]:@min-[340px]:*:last:col-span-2",
        )}
      >
        {cards.map((card) =>
          isValidElement<StatCardProps>(card) ? cloneElement(card, { bg: STAT_CARD_BG.Static }) : card,
        )}
      </div>
    </div>
  );
}
