/*
 * Shows whether the event is linked to the seat chart provider, and changes that after a
 * confirmation. The switch doesn't save: it opens a question, whose checkbox must be ticked before
 * the mutation can run. The switch's state comes from the event itself, so it doesn't move until
 * the event holds the new value.
 */
import { useMutation } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/kernel/events/event";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { eventTicketsInventoryWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { SeatChartNotice } from "../../SeatChartNotice";
import { useSaveEvent } from "../useSaveEvent";

const PROVIDER = "seats_io";

/** Links the event to the outside seat chart provider, and leads to its seats. */
export function ReservedSeatingCard({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "eventTickets.seating" });
  const saveEvent = useSaveEvent(event);
  // An event with a different provider counts as not linked, and confirming would put this
  // provider in its place.
  const isLinked = event.seatProvider === PROVIDER;
  // Undefined means that the dialog is closed. Opening it sets a fresh object, so an earlier tick
  // doesn't carry over to the next question.
  const [question, setQuestion] = useState<{ isUnderstood: boolean }>();
  const change = useMutation({
    mutationFn: () => saveEvent({ seatProvider: isLinked ? null : PROVIDER }, t("saved")),
    // A failed save leaves the question open with its tick, ready for another try.
    onSuccess: () => setQuestion(undefined),
  });

  return (
    <Card
      title={t("title")}
      icon="location-pin"
      data-walkthrough={eventTicketsInventoryWalkthrough.anchors.seats}
      rightAction={
        <Button as={Link} to={`/event/${event.id}/seating`} variant="tertiary" size="sm">
          {t("manage")}
        </Button>
      }
    >
      <SwitchField
        label={t("switch")}
        description={t("switchText")}
        checked={isLinked}
        onChange={() => setQuestion({ isUnderstood: false })}
      />
      <SeatChartNotice event={event} className="tw:mt-3" />
      <ConfirmModal
        isOpen={!!question}
        title={t(isLinked ? "confirmOff" : "confirmOn")}
        disabled={!question?.isUnderstood}
        isLoading={change.isPending}
        onConfirm={() => change.mutate()}
        onClose={() => setQuestion(undefined)}
      >
        <p className="tw:mt-0 tw:mb-3">{t("confirmText")}</p>
        <TwCheckbox
          label={t("understood")}
          checked={!!question?.isUnderstood}
          onChange={({ target }) => setQuestion({ isUnderstood: target.checked })}
        />
      </ConfirmModal>
    </Card>
  );
}
