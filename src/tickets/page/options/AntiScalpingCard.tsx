/*
 * Shows whether each anti-scalping and resale setting of an event is on, and lets the user change
 * them in a dialog. The card reads straight from the event, while the dialog works on a draft and
 * sends the changes when the user saves. If the event changes under an open dialog, the draft is
 * rebased on the new values.
 */
import { useMutation } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { changesOf, isSame, withEdits } from "@/kernel/form/form-values";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { useSaveEvent } from "../useSaveEvent";
import { AntiScalpingSwitches, SWITCHES } from "./AntiScalpingSwitches";
import { IMPORTANT_SETTINGS, importantSettingsOf } from "./ticket-options";

/**
 * With hideAddOnResale, the add-on resale setting is missing from both the card and the dialog.
 */
interface AntiScalpingProps {
  event: Event;
  hideAddOnResale?: boolean;
}

/**
 * Add-on resale is also left out for an isPlxEvent. The other settings are always offered, in the
 * order of IMPORTANT_SETTINGS.
 */
const offeredSettings = ({ event, hideAddOnResale }: AntiScalpingProps) =>
  IMPORTANT_SETTINGS.filter((name) => name !== "flagEnableAddOnResale" || !(event.isPlxEvent || hideAddOnResale));

/** The anti-scalping and resale settings at a glance. Their dialog saves them by themselves. */
export function AntiScalpingCard(props: AntiScalpingProps) {
  const { t } = useTranslation("events");
  // The dialog is mounted just while it is open, so each opening starts with a new draft from the
  // current event and a cancelled one leaves nothing behind.
  const [isOpen, setOpen] = useState(false);
  return (
    <Card
      title={t("tickets.antiScalpingTitle")}
      icon="security"
      rightAction={
        <Button
          variant="tertiary"
          size="sm"
          aria-label={t("ticketOptions.antiScalpingEdit")}
          onClick={() => setOpen(true)}
        >
          {t("common:edit")}
        </Button>
      }
    >
      <dl className="tw:-my-2 tw:divide-y tw:divide-line">
        {offeredSettings(props).map((name) => (
          <div key={name} className="tw:flex tw:items-center tw:justify-between tw:gap-3 tw:py-2">
            <dt>{t(SWITCHES[name].text)}</dt>
            <dd className="tw:flex">
              <Badge
                variant={props.event[name] ? "success" : "silver"}
                text={t(props.event[name] ? "ticketOptions.on" : "ticketOptions.off")}
              />
            </dd>
          </div>
        ))}
      </dl>
      {isOpen && <AntiScalpingModal {...props} onClose={() => setOpen(false)} />}
    </Card>
  );
}

function AntiScalpingModal({ onClose, ...props }: AntiScalpingProps & { onClose: () => void }) {
  const { t } = useTranslation("events");
  const saveEvent = useSaveEvent(props.event);
  const now = importantSettingsOf(props.event);
  // The event's values that the draft was last based on. They are needed to tell the user's edits
  // from changes made elsewhere.
  const [before, setBefore] = useState(now);
  const [settings, setSettings] = useState(now);
  // A colleague may have switched others meanwhile, but names can only be checked where they are collected. After a lost
  // answer, it may also be the user's own change.
  if (!isSame(now, before)) {
    // Setting state while rendering makes React run the component again at once, before the
    // outdated draft reaches the screen. This line is what ends the repetition, as the next pass
    // finds both sides the same.
    setBefore(now);
    setSettings(withEdits(now, before, settings, [["flagCollectNames", "flagNameChecks"]]));
  }
  // The dialog closes on success alone, so a failed save keeps the draft for another try. While
  // saving, neither cancelling nor dismissing closes it.
  const save = useMutation({
    // Compares the draft with the event as it stands now, not as it was when the dialog opened.
    mutationFn: () => saveEvent(changesOf(now, settings), t("eventTickets.ticketSettingsUpdated")),
    onSuccess: onClose,
  });

  return (
    <BaseModal
      isOpen
      title={t("tickets.antiScalpingTitle")}
      onClose={() => !save.isPending && onClose()}
      actions={
        <>
          <Button variant="tertiary" disabled={save.isPending} onClick={onClose}>
            {t("common:cancel")}
          </Button>
          <Button data-confirms isLoading={save.isPending} onClick={() => save.mutate()}>
            {t("common:save")}
          </Button>
        </>
      }
    >
      <AntiScalpingSwitches offered={offeredSettings(props)} settings={settings} onChange={setSettings} />
    </BaseModal>
  );
}
