/*
 * Lists the brand's open venue decisions as rows, each with a sentence and the buttons that fit
 * its kind. The list fetches the items, cuts them to the first few until the rest is asked for,
 * and keeps the id of the event being settled. A row turns its item into words and hands the
 * decision on: holds and offers are opened elsewhere, giving a date away runs through the row's
 * own dialog, and settling reports back to the list, which mounts the settlement dialog beside its
 * rows.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { NamedItem } from "@/kit/layout/NamedItem";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { eventOperationsWalkthrough } from "@/kit/walkthrough/definitions/venue-operations";
import { attentionQuery, type AttentionItem } from "./attention";
import { useGiveDate } from "../holds/useGiveDate";
import { useHoldTexts } from "../holds/useHoldTexts";
import { useVenueWork } from "../work/venue-work";

const NewSettlementDialog = whenWanted(
  async () => (await import("../settlements/NewSettlementDialog")).NewSettlementDialog,
);

/**
 * With four items, one row shows and the button counts the other three; a single item gets no
 * button.
 */
const SHOWN_AT_FIRST = 1;

/** What in the brand's venue work waits for a decision. */
export function AttentionList() {
  const { t } = useTranslation("venueOps", { keyPrefix: "attention" });
  const { brandId } = useVenueWork();
  // The interval is in milliseconds: 600,000, so a page that stays open asks again every ten
  // minutes.
  const items = useQuery({ ...attentionQuery(brandId), refetchInterval: 10 * 60_000 });
  const [isWhole, setWhole] = useState(false);
  // Kept here and not in the row, as the dialog is drawn outside the list: it stays open when a
  // refetch drops the row it came from.
  const [settledId, setSettledId] = useState<string>();
  return (
    <Card title={t("title")} data-walkthrough={eventOperationsWalkthrough.anchors.attention}>
      <LoadState of={items} empty={<p>{t("allClear")}</p>}>
        {(all) => (
          <ul className="tw:flex tw:flex-col tw:gap-3">
            {all.slice(0, isWhole ? all.length : SHOWN_AT_FIRST).map((item) => (
              <AttentionRow
                key={[item.kind, item.hold?.id, item.offerId, item.eventId].join()}
                item={item}
                onSettle={() => setSettledId(item.eventId ?? undefined)}
              />
            ))}
            {all.length > SHOWN_AT_FIRST && !isWhole && (
              <li>
                <Button variant="ghost" size="sm" className="tw:-ml-3 tw:text-accent" onClick={() => setWhole(true)}>
                  {t("more", { count: all.length - SHOWN_AT_FIRST })}
                </Button>
              </li>
            )}
          </ul>
        )}
      </LoadState>
      <p className="tw:mt-3 tw:text-sm tw:text-ink-soft">{t("orinNote")}</p>
      {settledId && <NewSettlementDialog eventId={settledId} onClose={() => setSettledId(undefined)} />}
    </Card>
  );
}

function AttentionRow({ item, onSettle }: { item: AttentionItem; onSettle: () => void }) {
  const { t } = useTranslation("venueOps");
  const format = useFormat();
  const { brandId, canEdit } = useVenueWork();
  const { namesOf } = useHoldTexts();
  const { open } = useOpenRecord("hold");
  const { kind, hold, offerId, performerName: performer, eventName: event, confirmedFor } = item;
  const challenger = hold?.challengerName;
  // Called once per row; the dialog it returns has to be rendered too, which happens at the end of
  // the row.
  const giveDate = useGiveDate();

  // The kind is plain text and not a union, so the compiler doesn't notice one that is left out
  // here: whatever matches no case ends in the sentence about an expiring hold.
  function wordsOf(): string {
    const date = format.day(item.date);
    switch (kind) {
      case "offer_expiring":
        return t("attention.offerExpiring", { performer, date });
      case "no_reply":
        return t("attention.noReply", { performer, date });
      case "no_settlement":
        return t("attention.noSettlement", { event, date });
    }
    // The remaining kinds speak of a hold. It is optional in the record, so a missing one gives no
    // names rather than an error.
    const names = hold ? namesOf(hold) : {};
    if (kind === "behind_confirmed") return t("attention.behindConfirmed", { ...names, confirmedFor });
    if (kind === "challenge_lapsed") return t("attention.challengeLapsed", names);
    return sentences(
      t("attention.holdExpiring", { ...names, when: format.day(hold?.expiresOn) }),
      !!hold?.eventId && t("holds.eventLoses"),
    );
  }

  const look = { size: "sm", variant: "tertiary" } as const;
  // Who can't edit still gets the buttons to the hold and the offer, worded as opening; only
  // taking the date and settling are left out for them.
  const toDecide = t(canEdit ? "attention.decide" : "shared.open");
  return (
    <NamedItem as="li" aria-label={wordsOf()} className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2">
      <span className="tw:min-w-0 tw:grow tw:basis-44 tw:wrap-anywhere">{wordsOf()}</span>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {canEdit && hold && challenger && kind === "challenge_lapsed" && (
          <Button {...look} isLoading={giveDate.isPending} onClick={() => giveDate.start(hold)}>
            {t("attention.takeDate", { challenger })}
          </Button>
        )}
        {hold && (
          <Button {...look} onClick={() => open(hold.id)}>
            {toDecide}
          </Button>
        )}
        {offerId && (
          <Button {...look} as={Link} to={`/brand/${brandId}/event-operations/offers?offer=${offerId}`}>
            {toDecide}
          </Button>
        )}
        {canEdit && kind === "no_settlement" && (
          <Button {...look} onClick={onSettle}>
            {t("attention.settle")}
          </Button>
        )}
      </div>
      {giveDate.dialog}
    </NamedItem>
  );
}
