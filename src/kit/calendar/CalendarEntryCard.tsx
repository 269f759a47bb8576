import type { CSSProperties, ReactNode } from "react";
import { Link } from "react-router";
import { cn } from "../cn";
import type { CalendarEntry } from "./calendar";

/** What a screen says of its entries. */
export interface EntryLook<Entry> {
  /** Where an entry leads. */
  pathOf?: (entry: Entry) => string | undefined;
  /** In place of leading somewhere. */
  onOpen?: (entry: Entry) => void;
  /** Lines under the title, where there is room for them. */
  details?: (entry: Entry) => ReactNode;
}

interface CalendarEntryCardProps<Entry> {
  entry: Entry;
  look: EntryLook<Entry>;
  className?: string;
  style?: CSSProperties;
}

/** An entry in the calendar; where it is narrow, only its title. */
export function CalendarEntryCard<Entry extends CalendarEntry>(props: CalendarEntryCardProps<Entry>) {
  const { entry, look, className, style } = props;
  const path = look.pathOf?.(entry);
  const box = {
    title: entry.title,
    style: { color: entry.color ?? "var(--tw-color-accent)", ...style },
    className: cn(
      "tw:@container tw:block tw:min-w-0 tw:overflow-hidden tw:rounded-tag tw:border-l-2 tw:border-current tw:bg-[color-mix(in_oklab,currentColor_11%,white)] tw:px-0.5 tw:py-0.5 tw:text-left tw:md:px-1.5",
      (path || look.onOpen) && "tw:hover:brightness-95",
      className,
    ),
  };
  const content = (
    <>
      <strong className="tw:line-clamp-2 tw:text-[10px]/3 tw:font-semibold tw:text-ink tw:@min-[72px]:text-xs">
        {entry.title}
      </strong>
      <span className="tw:hidden tw:text-2xs tw:text-ink-soft tw:@min-[72px]:block">{look.details?.(entry)}</span>
    </>
  );
  if (path)
    return (
      <Link to={path} {...box}>
        {content}
      </Link>
    );
  return look.onOpen ? (
    <button type="button" onClick={() => look.onOpen?.(entry)} {...box}>
      {content}
    </button>
  ) : (
    <div {...box}>{content}</div>
  );
}
