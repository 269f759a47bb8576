/*
 * Shows a card's state and offers the actions that fit it: activating, freezing, unfreezing,
 * cancelling and showing the number. Changes of status start from a button, are confirmed in a
 * dialog rendered at the end of the card, and are then checked against the state the bank reports.
 * Showing the number is separate: a token is fetched, built into the address of a frame, and that
 * address is forgotten after a while or on request.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { ShownFailure } from "@/kernel/api/failures";
import { id, optional, readAnswer, readSaved, record } from "@/kernel/api/record";
import { appConfig } from "@/kernel/config";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { bankingPath } from "../requests/banking-reads";
import { useBankingWrite, type BankingAttempt } from "../useBankingWrite";
import { CARD_STATES, CardAnswer, cardPath, IssuedCard, stateOf } from "./card";
import { updateCard, useUpdateCard, type OpenCard } from "./useUpdateCard";

/**
 * One minute, counted from the moment the address is set.
 */
const NUMBER_SHOWN_MS = 60_000;
/**
 * Each key is also part of the translation keys. `Freeze` asks with `confirmFreeze.title`, sends
 * `INACTIVE` and reports `toast.frozen`, so renaming a key means renaming its texts.
 */
const CHANGES = {
  Freeze: { status: "INACTIVE", toast: "frozen" },
  Unfreeze: { status: "ACTIVE", toast: "unfrozen" },
  Cancel: { status: "CLOSED", toast: "cancelled" },
} as const;

export function CardStatusBadge({ card }: { card: IssuedCard }) {
  const { t } = useTranslation("vaultPayments");
  return <StatusBadge status={stateOf(card)} text={t(`cards.status.${stateOf(card)}`)} />;
}

/** As the bank has it by now. */
const readState = ({ brandId, card }: OpenCard, attempt: BankingAttempt) =>
  apiClient.get(bankingPath(brandId, cardPath(card.cardId)), attempt).then(
    (answer) => stateOf(readAnswer(CardAnswer, answer).card),
    () => "unknown" as const,
  );

/** The number is drawn by a page of the bank's, so it never passes through ours. */
function useNumberFrame({ brandId, card }: OpenCard) {
  const { t, i18n } = useTranslation("vaultPayments");
  // Undefined means hidden; there is no separate flag.
  const [address, setAddress] = useState<string>();
  const show = useBankingWrite({
    brandId,
    // The `void` argument lets `start()` be called with nothing.
    write: async (_: void, attempt) =>
      readAnswer(
        record({ token: id }),
        await apiClient.post(bankingPath(brandId, `${cardPath(card.cardId)}/pan-token`), undefined, attempt),
      ),
    refreshes: undefined,
    failure: t("cards.number.failed"),
    onSuccess({ token }) {
      // Only the language part is passed on, so "en-GB" becomes "en". Encoding keeps the JSON's
      // quotes and braces from breaking the address.
      const settings = encodeURIComponent(JSON.stringify({ token, langKey: i18n.language.split("-")[0] }));
      // The token sits behind the `#`, a part that browsers don't send to the server; only script
      // in the framed page can read it.
      setAddress(`${appConfig.BANK_CARD_FRAME}/${encodeURIComponent(card.cardId)}/details#${settings}`);
    },
  });
  // Clearing the timer on each change matters when the number is hidden and shown again. Shown at
  // 0 seconds, hidden at 20 and shown at 30, it stays until 90; the first timer would have closed
  // it at 60. Unmounting clears it as well.
  useEffect(() => {
    const timer = address ? setTimeout(() => setAddress(undefined), NUMBER_SHOWN_MS) : undefined;
    return () => clearTimeout(timer);
  }, [address]);
  return { address, show, hide: () => setAddress(undefined) };
}

export function CardStatusSection({
  canControl,
  editable,
  ...open
}: OpenCard & { canControl: boolean; editable: boolean }) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "cards" });
  const { brandId, card } = open;
  const state = stateOf(card);
  // With an unknown state both freezing and unfreezing are offered, since neither can be ruled
  // out, and no hint is shown.
  const isUnknown = state === "unknown";
  const number = useNumberFrame(open);
  const change = useUpdateCard(open, {
    async write(to: keyof typeof CHANGES, attempt) {
      const { status } = CHANGES[to];
      // Writes to the field the card itself uses. A card with only `status` filled gets `status`;
      // one with `cardStatus`, or with neither, gets `card_status`.
      const name = card.status && !card.cardStatus ? "status" : "card_status";
      const answer = await updateCard(open, { [name]: status }, attempt);
      const changed = readSaved(record({ card: optional(IssuedCard) }), answer, { card: null }).card;
      // An answer without a card says nothing about the outcome, so it counts as unknown.
      const told = changed ? stateOf(changed) : "unknown";
      // The extra read is made only when the answer didn't tell. `readState` turns its own failure
      // into "unknown", so a failed read can't make the change itself look failed.
      const now = told === "unknown" ? await readState(open, attempt) : told;
      // Fails only on a state that is known and differs: after `Freeze`, a card that still reads
      // as active throws, and no success is reported. A state that remains unknown doesn't throw.
      if (now !== "unknown" && now !== CARD_STATES[status]) throw new ShownFailure(t("errors.updateFailed"));
    },
    // Only cancelling adds the danger tone and its own label for backing out; for the others the
    // spread of `false` adds nothing.
    confirm: (to) => ({
      title: t(`confirm${to}.title`),
      message: t(`confirm${to}.body`),
      confirmLabel: t(`confirm${to}.confirm`),
      ...(to === "Cancel" && { tone: "danger", cancelLabel: t("confirmCancel.keep") }),
    }),
    success: (_, to) => t(`toast.${CHANGES[to].toast}`),
  });
  // Unlike `change`, this doesn't compare the resulting state: a request that succeeds is enough.
  const activate = useUpdateCard(open, {
    write: (_: void, attempt) =>
      apiClient.post(bankingPath(brandId, `${cardPath(card.cardId)}/activate`), undefined, attempt),
    confirm: { title: t("activate.title"), message: t("activate.body"), confirmLabel: t("activate.button") },
    success: t("activate.done"),
  });
  // States without a hint of their own share the "other" text.
  const hint = (["active", "frozen", "cancelled", "pending"] as const).find((each) => each === state) ?? "other";

  // The frame needs an active card as well as an address, so it disappears once the card is shown
  // as frozen or cancelled, even before the minute is up. Cancelling is offered in every state
  // that is editable, activating only for a pending physical card.
  return (
    <Card title={t("controlsTitle")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2" data-walkthrough="vault-card-controls-status">
        <CardStatusBadge card={card} />
        {!isUnknown && <span className="tw:text-ink-soft">{t(`statusHint.${hint}`)}</span>}
      </div>
      {!canControl && <p className="tw:text-sm tw:text-ink-soft">{t("readOnlyNote")}</p>}
      {editable && (
        <div className="tw:flex tw:flex-wrap tw:gap-2" data-walkthrough="vault-card-controls-freeze">
          {state === "pending" && card.formFactor === "PHYSICAL" && (
            <Button onClick={() => activate.start()}>{t("activate.button")}</Button>
          )}
          {(state === "active" || isUnknown) && (
            <Button variant="tertiary" onClick={() => change.start("Freeze")}>
              {t("freeze")}
            </Button>
          )}
          {(state === "frozen" || isUnknown) && (
            <Button variant={isUnknown ? "tertiary" : "primary"} onClick={() => change.start("Unfreeze")}>
              {t("unfreeze")}
            </Button>
          )}
          {state === "active" && (
            <Button
              variant="tertiary"
              isLoading={number.show.isPending}
              onClick={() => (number.address ? number.hide() : number.show.start())}
            >
              {number.address ? t("number.hide") : t("number.show")}
            </Button>
          )}
          <Button variant="secondary" className="tw:sm:ml-auto" onClick={() => change.start("Cancel")}>
            {t("cancelCard")}
          </Button>
        </div>
      )}
      {number.address && state === "active" && (
        // oxlint-disable-next-line react/iframe-missing-sandbox -- the bank's own page, at a configured address
        <iframe
          title={t("number.title")}
          src={number.address}
          className="tw:h-40 tw:w-full tw:max-w-sm tw:rounded-card tw:border tw:border-line"
        />
      )}
      {change.dialog}
      {activate.dialog}
    </Card>
  );
}
