import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { conciergeWidgetPath, conciergeWidgetsQuery } from "@/assistant/concierge-widgets";
import { isForbiddenError } from "@/kernel/api/http-errors";
import { Callout } from "@/kit/status/Callout";
import type { PanelProps } from "../panels";

/** Whether visitors can chat with the concierge of the website's event, or with the brand's. */
export function ConciergeStatus({ brandId, site }: Pick<PanelProps, "brandId" | "site">) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.concierge" });
  const scope = { kind: "brand", brandId } as const;
  const { data, isError, error } = useQuery(conciergeWidgetsQuery(scope));
  // Who manages only the event's website neither sees the brand's concierge nor could set it up.
  if (isForbiddenError(error)) return null;
  if (!data) return <Callout iconName={isError ? "warning" : "info"}>{t(isError ? "unknown" : "checking")}</Callout>;
  const own = data.filter(({ scope, eventId }) => scope === "brand" || eventId === site.eventId);
  const hasOne = own.length > 0;
  const isReady = own.some(({ enabled }) => enabled);
  return (
    <Callout iconName={isReady ? "tick-circle" : hasOne ? "warning" : "info"}>
      <p>{t(isReady ? "ready" : hasOne ? "disabled" : "missing")}</p>
      <Link to={conciergeWidgetPath(scope, hasOne ? "" : "new").replace(/\/$/, "")} className="tw:underline">
        {t(hasOne ? "manage" : "setUp")}
      </Link>
    </Callout>
  );
}
