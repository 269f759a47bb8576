/*
 * Shows the changes made to a venue page inside a card that starts closed. The outer component
 * holds just the open flag, while the list, its query and its paging sit in an inner component
 * that is mounted only while the flag is true. The button therefore decides both what is visible
 * and when the entries are asked for.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { venuePageDetailWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { historyQuery } from "./venue-page";

export function VenuePageHistory({ venueId }: { venueId: string }) {
  const { t } = useTranslation("venuePages", { keyPrefix: "history" });
  const [isOpen, setOpen] = useState(false);
  return (
    <Card
      icon="clock-2"
      title={t("title")}
      subtitle={t("intro")}
      data-walkthrough={venuePageDetailWalkthrough.anchors.history}
      rightAction={
        <Button variant="tertiary" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          {t(isOpen ? "hide" : "show")}
        </Button>
      }
    >
      {isOpen && <Changes venueId={venueId} />}
    </Card>
  );
}

/**
 * Kept apart from the card because a hook can't be called conditionally: mounting this component
 * is what runs the query, and closing the card unmounts it together with its paging hook.
 */
function Changes({ venueId }: { venueId: string }) {
  const { t } = useTranslation("venuePages", { keyPrefix: "history" });
  const format = useFormat();
  const history = useShowMore(historyQuery(venueId));
  // An action that has no text of its own falls back to the unknown text, so a new kind of change
  // still gets a readable row. An entry without an actorCustomerId is worded as done by the
  // system.
  return (
    <LoadState of={history} failedTitle={t("loadFailed")} empty={<p className="tw:text-ink-soft">{t("empty")}</p>}>
      {(entries) => (
        <>
          <ul aria-label={t("title")} className="tw:divide-y tw:divide-line">
            {entries.map(({ id, action, heading, actorCustomerId, createdAt }) => (
              <li key={id} className="tw:flex tw:flex-wrap tw:items-baseline tw:justify-between tw:gap-x-4 tw:py-2">
                <p className="tw:min-w-0 tw:wrap-anywhere tw:first-letter:uppercase">
                  {t(`actions.${action}`, { defaultValue: t("actions.unknown") })}
                  {heading && ` — ${heading}`}
                </p>
                <p className="tw:text-sm tw:text-ink-soft">
                  {t(actorCustomerId ? "by" : "bySystem")} · {format.moment(createdAt)}
                </p>
              </li>
            ))}
          </ul>
          <ShowMoreButton of={history} label={t("loadMore")} />
        </>
      )}
    </LoadState>
  );
}
