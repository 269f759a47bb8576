/*
 * Merges the booking imports and the latest documents of the open event into one list of work
 * items, and draws that list as a card. Reading and drawing are separate: the hook gathers the
 * rows and leaves the merging to buildOrinWorkItems, while the card shows just what it is handed.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { documents } from "@/artists/documents";
import { listQuery } from "@/kernel/cache/queries";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { bookingImports } from "../booking-imports";
import { useCollection } from "../useCollection";
import { buildOrinWorkItems, type OrinWorkItem } from "./orin-work";

/** The latest files; the documents' own section reads them all. */
const latestDocumentsQuery = (eventId: string) =>
  queryOptions({
    ...listQuery({ path: `event/${eventId}/${documents.path}`, of: documents.of, params: { limit: 20 } }),
    meta: { follows: [documents.kind] },
  });

export function useOrinWork(): OrinWorkItem[] {
  const { id: eventId } = useOpenEvent();
  const { rows } = useCollection(bookingImports);
  // Until the documents have loaded, or if they never do, data is undefined. The empty list then
  // stands in, so the booking imports can show without waiting.
  const { data = [] } = useQuery(latestDocumentsQuery(eventId));
  return buildOrinWorkItems(rows, data);
}

/** What Orin is reading. */
export function OrinWorkCard({ items }: { items: readonly OrinWorkItem[] }) {
  const { t } = useTranslation("eventOps", { keyPrefix: "orinWork" });
  // An empty list leaves no card at all, not even a title. This comes after the translation hook,
  // because React needs the same hooks to run on every drawing.
  if (!items.length) return null;
  // A "working" item pulses, a "done" one gets a tick, and any other state falls to the warning
  // icon. The sentence is looked up by kind and state together, so a new kind or state needs its
  // own text under orinWork. An item without a count passes 0 to it.
  return (
    <Card icon="intelligence" title={t("title")} subtitle={t("subtitle")} data-walkthrough="em-today-orin-work">
      <ul aria-live="polite" className="tw:flex tw:flex-col tw:gap-2">
        {items.map(({ id, kind, state, name, count = 0 }) => (
          <li key={id} className="tw:flex tw:items-start tw:gap-2.5">
            <span className="tw:mt-0.5 tw:grid tw:size-4 tw:shrink-0 tw:place-items-center">
              {state === "working" ? (
                <span className="tw:size-2 tw:animate-pulse tw:rounded-full tw:bg-accent" />
              ) : (
                <Icon
                  name={state === "done" ? "tick-circle" : "warning"}
                  size={16}
                  className={state === "done" ? "tw:text-positive" : "tw:text-caution"}
                />
              )}
            </span>
            <span className="tw:min-w-0 tw:wrap-anywhere">{t(`${kind}.${state}`, { name, count })}</span>
          </li>
        ))}
      </ul>
    </Card>
  );
}
