/*
 * Turns an account's scope into a badge: an event or a series by its name, any other scope by a
 * fixed text. Both lookups run as hooks before the branches, each idle unless its scope applies.
 * Only the series badge is a button, which opens the modal with its editions.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { seriesListQuery } from "@/events/event-series-service";
import { useEvent } from "@/kernel/events/event-query";
import { Badge } from "@/kit/badges/Badge";
import type { SocialAccount } from "./social-accounts";
import { SeriesEditionsModal } from "./SeriesEditionsModal";

/** What an account stands for. A series shows its editions. */
export function AccountScopeBadge({ account }: { account: SocialAccount }) {
  const { t } = useTranslation("socialAccounts", { keyPrefix: "scope" });
  const { scopeType, eventId, seriesId, brandId } = account;
  const event = useEvent(scopeType === "event" ? eventId : null);
  // Hooks can't be called conditionally, so the query is switched off by `enabled` instead, as the
  // event's is by a null id.
  const series = useQuery({ ...seriesListQuery(String(brandId)), enabled: scopeType === "series" });
  const [isOpen, setOpen] = useState(false);

  // The list has its ids as text, so the account's `seriesId` is converted before comparing. Both
  // names are undefined until their data arrives, and the fallback texts cover that.
  const name = { event: event.data?.displayName, series: series.data?.find(({ id }) => id === String(seriesId))?.name };
  if (scopeType === "event")
    return <Badge size="small" text={t("event", { name: name.event || t("eventFallback") })} />;
  // The scope itself is the text key here, so a new kind of scope needs an entry under `scope`.
  if (scopeType !== "series") return <Badge size="small" text={t(scopeType)} />;
  const seriesName = name.series || t("seriesFallback");
  return (
    <>
      <button type="button" className="tw:touch-area tw:max-w-full tw:rounded-full" onClick={() => setOpen(true)}>
        <Badge size="small" text={t("series", { name: seriesName })} className="tw:hover:border-line-strong" />
      </button>
      <SeriesEditionsModal
        brandId={String(brandId)}
        seriesId={String(seriesId)}
        name={seriesName}
        isOpen={isOpen}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
