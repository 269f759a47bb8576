import { useEffect, useRef } from "react";
import { cn } from "@/kit/cn";

interface HourCell {
  /** Nothing for an hour that has no figure. */
  text?: string;
  title?: string;
  className?: string;
}

interface HourTableProps {
  caption: string;
  /** Stands above the rows' names. */
  heading: string;
  hours: string[];
  /** Which of them stands beside the names at first. */
  startsAt?: number;
  rows: { name: string; cells: HourCell[]; className?: string }[];
}

/** A figure for every hour, which scrolls sideways under the rows' names where there are many hours. */
export function HourTable({ caption, heading, hours, startsAt = 0, rows }: HourTableProps) {
  const name =
    "tw:sticky tw:left-0 tw:max-w-36 tw:truncate tw:bg-surface tw:pr-2 tw:pl-4 tw:text-left tw:font-medium tw:md:max-w-56";
  const frame = useRef<HTMLElement>(null);
  useEffect(() => {
    const element = frame.current!;
    // Also when the table gets another width: the page around it may still be loading.
    const observer = new ResizeObserver(() => {
      const [names, ...columns] = element.querySelectorAll<HTMLElement>("thead th");
      element.scrollLeft = (columns[startsAt]?.offsetLeft ?? 0) - names!.offsetWidth;
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [startsAt]);
  return (
    <section
      ref={frame}
      aria-label={caption}
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- what scrolls must be reached by the keyboard
      tabIndex={0}
      className="tw:overflow-x-auto tw:rounded-card tw:border tw:border-line tw:bg-surface tw:py-2 tw:pr-2"
    >
      <table className="tw:w-full tw:border-separate tw:border-spacing-1 tw:text-sm tw:tabular-nums">
        <caption className="tw:sr-only">{caption}</caption>
        <thead>
          <tr className="tw:text-xs tw:text-ink-soft">
            <th scope="col" className={name}>
              {heading}
            </th>
            {hours.map((hour, at) => (
              // oxlint-disable-next-line react/no-array-index-key -- a night has some hours of the clock twice
              <th key={at} scope="col" className="tw:min-w-10 tw:text-center tw:font-medium">
                {hour}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row, place) => (
            // oxlint-disable-next-line react/no-array-index-key -- two teams may read the same in the viewer's language
            <tr key={place} className={row.className}>
              <th scope="row" className={name}>
                {row.name}
              </th>
              {row.cells.map(({ text = "", title, className }, at) => (
                <td key={at} title={title} className={cn("tw:rounded-tag tw:px-1 tw:py-1 tw:text-center", className)}>
                  {text}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  );
}
