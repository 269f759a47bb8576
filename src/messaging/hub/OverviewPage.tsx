/*
 * Loads the hub's summary and lays it out. `OverviewPage` makes one query, narrowed to an event
 * where the paths name one, and passes the answer through `LoadState` to `Overview`. That turns it
 * into a notice of failures, a strip of counts, the suggestions, two campaign tables and a prompt
 * about text messages.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { recordQuery } from "@/kernel/cache/queries";
import { useFormat } from "@/kernel/format/useFormat";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { messagingSuiteWalkthrough } from "@/kit/walkthrough/definitions/messaging";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { sentenceGap } from "@/kit/values/sentences";
import { useMessagingPaths } from "./design-editor-slot";
import { messagingPath } from "./messaging-api";
import { MessagingOverview } from "./messaging-records";
import { MessagingHubLayout } from "./MessagingHubLayout";
import { CampaignTable } from "./CampaignTable";
import { Suggestions } from "./Suggestions";
import { NewMessageButtons } from "./templates/TemplatePickerDialog";

function Overview({ brandId, overview }: { brandId: string; overview: MessagingOverview }) {
  const { t } = useTranslation("messaging", { keyPrefix: "overview" });
  const format = useFormat();
  const { basePath, brandPath } = useMessagingPaths(brandId);
  // The new names `review` and `sent30d` become keys under `stats.` below, so renaming a variable
  // here also changes which label is looked up.
  const { pendingSuggestions: review, scheduled, sent_30d: sent30d, drafts, failed } = overview.counts;
  // Failures stay out of the strip because they have their own callout. The strip shows all four
  // counts or none: 0, 2, 0, 0 gives four figures, zeros included, while four zeros hide it.
  const counts = Object.entries({ review, scheduled, sent30d, drafts });
  // `upcoming` and `recent` are keys of `overview` and of the texts, but not campaign statuses, so
  // the links translate them: `recent` opens the list at `sent`, `upcoming` at `scheduled`.
  return (
    <>
      {failed > 0 && (
        <Callout iconName="warning">
          <p>
            {t("failed", { count: failed })}
            {sentenceGap()}
            <Link className="tw:link" to={`${basePath}/campaigns?status=failed`}>
              {t("seeFailed")}
            </Link>
          </p>
        </Callout>
      )}
      {counts.some(([, count]) => count > 0) && (
        <StatStrip
          ariaLabel={t("statsLabel")}
          items={counts.map(([key, count]) => ({ key, label: t(`stats.${key}`), value: format.number(count) }))}
        />
      )}
      <Suggestions brandId={brandId} suggestions={overview.suggestions} />
      {(["upcoming", "recent"] as const).map((name) => (
        <Card
          key={name}
          title={t(name)}
          rightAction={
            overview[name].length > 0 && (
              <Link
                className="tw:touch-area tw:link tw:text-sm"
                to={`${basePath}/campaigns?status=${name === "recent" ? "sent" : "scheduled"}`}
              >
                {t("seeAll")}
              </Link>
            )
          }
        >
          {overview[name].length ? (
            <CampaignTable compact brandId={brandId} data={overview[name]} aria-label={t(name)} />
          ) : (
            <p className="tw:text-ink-soft">{t(`${name}Empty`)}</p>
          )}
        </Card>
      ))}
      {overview.sms.status === "none" && (
        <Callout data-walkthrough="messaging-suite-text-number">
          <p>
            {t("smsPrompt")}
            {sentenceGap()}
            <Link className="tw:link" to={`${brandPath}/settings`}>
              {t("smsPromptAction")}
            </Link>
          </p>
        </Callout>
      )}
    </>
  );
}

export function OverviewPage({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging");
  const { event } = useMessagingPaths(brandId);
  // Without an event the parameter is left out altogether instead of being sent empty.
  const params = event ? { event_id: event.id } : {};
  const overview = useQuery(recordQuery({ path: messagingPath(brandId, "overview"), of: MessagingOverview, params }));
  // Waits for the data because the elements marked with `data-walkthrough` in the summary, such as
  // the suggestions card, aren't on the page before.
  useWalkthrough(messagingSuiteWalkthrough, { enabled: !!overview.data });
  return (
    <MessagingHubLayout title={t("title")} subtitle={t("subtitle")} actions={<NewMessageButtons brandId={brandId} />}>
      <LoadState of={overview} failedTitle={t("overview.loadFailed")}>
        {(data) => <Overview brandId={brandId} overview={data} />}
      </LoadState>
    </MessagingHubLayout>
  );
}
