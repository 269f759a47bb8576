/*
 * Lets the organiser choose how booking fees are charged and save the choice by itself. A pick
 * stays local, on top of the event's saved value, until the save button sends it. After a save,
 * the inventory of tickets, tables and add-ons is refreshed.
 */
import { useMutation, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { Button } from "@/kit/actions/Button";
import { useSavingMark } from "@/kit/form/edited-fields";
import { Card } from "@/kit/layout/Card";
import { eventTicketsInventoryWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { refreshInventory } from "../../inventory-queries";
import { useSaveEvent } from "../useSaveEvent";
import { useUnsavedMark } from "../useUnsavedMark";
import { TicketRadioGroup } from "./TicketRadioGroup";

/**
 * Shown in this order. Each value is also part of its translation keys, so a new one needs a label
 * and a text.
 */
const FEE_TYPES = ["forward", "forward_checkout", "absorbed"] as const;

export function BookingFeesCard({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const client = useQueryClient();
  const saveEvent = useSaveEvent(event);
  // An event without a fee type counts as "forward".
  const saved = event.bookingFeeType ?? "forward";
  // Undefined means that nothing is picked and the saved value shows.
  const [picked, setPicked] = useState<Event["bookingFeeType"]>();
  // Picking the saved value again counts as no change, so the button and the unsaved mark go away.
  const isChanged = !!picked && picked !== saved;
  useUnsavedMark("bookingFeeType", isChanged);

  // The pick is cleared if it is still the one that was sent. Someone who saves "absorbed" and
  // picks "forward_checkout" before the answer keeps the latter as an unsaved change. Returning
  // the refresh keeps the mutation pending, and the button loading, until the refresh has settled.
  const save = useMutation({
    mutationFn: (bookingFeeType: typeof picked) => saveEvent({ bookingFeeType }, t("eventTickets.bookingFeesUpdated")),
    onSuccess(_, sent) {
      setPicked((now) => (now === sent ? undefined : now));
      return refreshInventory(client, event.id, ["tickets", "tables", "addons"]);
    },
  });
  useSavingMark(save.isPending);

  return (
    <Card
      title={t("eventTickets.bookingFeesTitle")}
      aria-label={t("eventTickets.bookingFeesTitle")}
      icon="receipt"
      data-walkthrough={eventTicketsInventoryWalkthrough.anchors.fees}
    >
      <TicketRadioGroup
        id="bookingFeeType"
        title={t("eventTickets.fees.question")}
        info={t("eventTickets.bookingFeeNote")}
        value={picked ?? saved}
        onChange={setPicked}
        options={FEE_TYPES.map((value) => ({
          value,
          label: t(`eventTickets.fees.${value}`),
          text: t(`eventTickets.fees.${value}Text`),
          disabledReason:
            value === "forward_checkout" && event.flagRegionHasAllInPrices ? t("common:regionNotAvailable") : undefined,
        }))}
      >
        {isChanged && (
          <Button size="sm" className="tw:self-end" isLoading={save.isPending} onClick={() => save.mutate(picked)}>
            {t("common:save")}
          </Button>
        )}
      </TicketRadioGroup>
    </Card>
  );
}
