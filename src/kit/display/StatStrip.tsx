import type { ReactNode } from "react";
import { cn } from "../cn";
import type { IconName } from "../icons/Icon";
import { StatCard } from "./StatCard";

interface StatStripItem {
  key: string;
  iconName?: IconName;
  label: ReactNode;
  value: ReactNode;
  /** The figure needs attention. */
  highlight?: boolean;
  /** What the figure comes from, or how it was before. */
  footer?: ReactNode;
}

/** By how many there are, any other number as four; and by the strip's own width, as panels and laptops are narrow. */
const COLUMNS: Record<number, string> = {
  1: "tw:grid-cols-1 tw:max-w-[420px]",
  3: "tw:grid-cols-2 tw:@max-2xl:*:last:col-span-2 tw:@2xl:grid-cols-3",
  5: "tw:grid-cols-2 tw:*:last:col-span-2 tw:@2xl:grid-cols-5 tw:@2xl:*:last:col-span-1",
  6: "tw:grid-cols-2 tw:@2xl:grid-cols-3",
};
const FOUR = "tw:grid-cols-2 tw:@3xl:grid-cols-4";
/** Five in a row would cut sums of money short. */
const FIVE_SUMS = "tw:grid-cols-2 tw:@2xl:grid-cols-3 tw:@min-[68rem]:grid-cols-5";

interface StatStripProps {
  items: readonly StatStripItem[];
  caption?: ReactNode;
  ariaLabel?: string;
}

const hasTexts = (items: readonly StatStripItem[], longerThan: number): boolean =>
  items.some(({ value }) => typeof value === "string" && value.length > longerThan);

export function StatStrip({ items, caption, ariaLabel }: StatStripProps) {
  return (
    <section aria-label={ariaLabel} className="tw:@container">
      <div
        className={cn(
          "tw:grid tw:gap-3",
          COLUMNS[items.length] ?? FOUR,
          items.length === 5 && hasTexts(items, 8) && FIVE_SUMS,
          // More than half a phone's width has room for, such as "16 570,00 £GB".
          hasTexts(items, 12) && "tw:@max-md:grid-cols-1 tw:@max-md:*:last:col-span-1",
        )}
      >
        {items.map(({ key, iconName, label, value, highlight, footer }) => (
          <StatCard
            key={key}
            iconName={iconName}
            iconClassName={cn(highlight && "tw:text-danger")}
            title={label}
            footer={footer}
            value={highlight ? <span className="tw:text-danger">{value}</span> : value}
          />
        ))}
      </div>
      {caption && <p className="tw:mt-2 tw:text-xs tw:text-ink-faint">{caption}</p>}
    </section>
  );
}
