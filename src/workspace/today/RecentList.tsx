/*
 * Shows the first items of a list and lets a button bring out the rest and fold them again. The
 * caller draws each item through a function passed as children, while the list adds the frame and
 * uses the item's id as its key, so ids must be unique. Entry is a ready-made layout for such an
 * item.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";

interface RecentListProps<Item> {
  items: readonly Item[];
  /** As many are shown at first. */
  limit?: number;
  children: (item: Item) => ReactNode;
}

/** A short list in a card, with the rest behind a button. */
export function RecentList<Item extends { id: string }>({ items, limit = 6, children }: RecentListProps<Item>) {
  const { t } = useTranslation("eventOps", { keyPrefix: "activity" });
  const [isExpanded, setExpanded] = useState(false);
  // Nine items with the usual limit of 6 leave 3 for the button to announce. With 6 or fewer the
  // result is 0 or negative, no button appears, and the slice already holds everything.
  const more = items.length - limit;
  return (
    <>
      <ul className="tw:flex tw:flex-col tw:gap-3">
        {(isExpanded ? items : items.slice(0, limit)).map((item) => (
          <li key={item.id} className="tw:min-w-0 tw:wrap-anywhere">
            {children(item)}
          </li>
        ))}
      </ul>
      {more > 0 && (
        <Button
          variant="tertiary"
          size="sm"
          className="tw:mt-4"
          aria-expanded={isExpanded}
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? t("less") : t("more", { count: more })}
        </Button>
      )}
    </>
  );
}

/** A line, with a quieter one below it. */
export const Entry = ({ children, note }: { children: ReactNode; note?: string | null }) => (
  <>
    <p>{children}</p>
    {note && <p className="tw:text-sm tw:text-ink-soft">{note}</p>}
  </>
);
