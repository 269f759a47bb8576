/*
 * Offers a snippet that sells one event's tickets without a saved widget, and links to the form
 * for making one. On an event's page that event is used; on a brand's page the user first picks
 * one. Either way the event's slug decides whether the snippet appears, and the notice about
 * unpublished events follows the same choice.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useEvent } from "@/kernel/events/event-query";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { Snippet } from "@/kit/actions/Snippet";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { eventEmbedsListWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useEmbedPlace } from "../useEmbedPlace";
import { zeroConfigSnippet } from "./loader-url";

/** The snippet that sells an event's tickets as it is. */
export function ZeroConfigEmbedCard({ loaderUrl }: { loaderUrl: string }) {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "zeroConfig" });
  const { brandId, event, base } = useEmbedPlace();
  const [pickedId, setPickedId] = useState("");
  // Null when the page has its own event, because a picked one would then go unused.
  const picked = useEvent(event ? null : pickedId);
  // The page's event takes precedence over the picked one. An empty slug counts as missing, since
  // the snippet identifies the event by it.
  const slug = (event ?? picked.data)?.slug;
  // The warning needs more than a missing slug: an event must be there without one, or loading the
  // picked event must have failed. Before a choice is made or while it loads, the card therefore
  // doesn't claim a failure.
  return (
    <Card
      title={t("title")}
      subtitle={event ? t("bodyEventReady") : t("bodyPickEvent")}
      data-walkthrough={eventEmbedsListWalkthrough.anchors.zeroConfig}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {!event && (
        <EventPicker
          brandId={brandId}
          value={pickedId}
          onChange={(id: string) => setPickedId(id)}
          ariaLabel={t("pickEventPlaceholder")}
          placeholder={t("pickEventPlaceholder")}
          className="tw:max-w-96"
        />
      )}
      <UnpublishedNotice eventId={event?.id ?? pickedId} />
      {slug && <Snippet text={zeroConfigSnippet(loaderUrl, slug)} tooltipText={t("copySnippet")} />}
      {picked.isLoading && <LoadingBar size="sm" />}
      {!slug && (event || picked.data || picked.isError) && (
        <Callout iconName="warning">{t("couldNotLoadEvent")}</Callout>
      )}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2 tw:border-t tw:border-line tw:pt-4">
        <p className="tw:grow tw:text-ink-soft">{t("upsell")}</p>
        <Button as={Link} to={`${base}/new`} variant="tertiary">
          {t("upsellCta")}
        </Button>
      </div>
    </Card>
  );
}
