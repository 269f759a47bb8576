/*
 * Shows a card that loads the events whose set-up can be copied and leads on to the copy. A
 * suggested event gets a button of its own, which passes that event's id to onOpen; the other
 * button calls onOpen with nothing, so that the event is still to be chosen. The card itself
 * copies nothing and keeps no state.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { copySourcesQuery } from "./setup-copy";

interface SetupCopyOfferProps {
  eventId: string;
  /** Without an event, it is chosen first. */
  onOpen: (from?: string) => void;
}

/** Offers to begin with what an earlier event had. */
export function SetupCopyOffer({ eventId, onOpen }: SetupCopyOfferProps) {
  const { t } = useTranslation("eventSetupCopy", { keyPrefix: "offer" });
  const sources = useQuery(copySourcesQuery(eventId));
  return (
    <Card title={t("title")} aria-label={t("title")}>
      <LoadState of={sources} empty={<p>{t("none")}</p>}>
        {(rows) => {
          // Should several rows be flagged, the first one counts. With none, the text asks for a
          // choice and the remaining button takes the stronger look.
          const suggested = rows.find((source) => source.suggested);
          return (
            <>
              <p className="tw:mt-0 tw:mb-3">{suggested ? t("suggested", { name: suggested.name }) : t("pick")}</p>
              <div className="tw:flex tw:flex-wrap tw:gap-2">
                {suggested && (
                  <Button variant="tertiary" onClick={() => onOpen(suggested.eventId)}>
                    {t("see")}
                  </Button>
                )}
                <Button variant={suggested ? "ghost" : "tertiary"} onClick={() => onOpen()}>
                  {t("other")}
                </Button>
              </div>
            </>
          );
        }}
      </LoadState>
      <p className="tw:mt-3 tw:mb-0 tw:text-sm tw:text-ink-soft">{t("hint")}</p>
    </Card>
  );
}
