/*
 * Marks a type as sold out in one or two steps. `answer` handles each button: confirming first
 * looks for carts that hold the type, and if there are any, `inCarts` switches the dialog to its
 * second question with nothing written yet. Without carts, or after the second answer,
 * `markSoldOut` writes, refreshes and closes. An error leaves the dialog on the question it had
 * reached.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import type { Event } from "@/kernel/events/event";
import { ActionModal, type ModalAction } from "@/kit/dialogs/ActionModal";
import { showToast } from "@/kit/popups/toast";
import { sentences } from "@/kit/values/sentences";
import { refreshInventory } from "../inventory-queries";
import { markTicketTypeSoldOut } from "../ticket-service";
import type { TicketType } from "../ticket-type";
import { fetchCartEntry, type CartEntry } from "./carts";
import { QuestionBody } from "./QuestionBody";
import { isWaitedFor } from "./type-rules";

interface SoldOutDialogProps {
  event: Event;
  type: TicketType;
  /** Those of its list. */
  types: readonly TicketType[];
  onClose: () => void;
}

/** Stops a type's sales. Where customers hold it in their carts, a second question settles those. */
export function SoldOutDialog({ event, type, types, onClose }: SoldOutDialogProps) {
  const eventId = event.id;
  const { t } = useTranslation("events", { keyPrefix: "eventTickets" });
  const client = useQueryClient();
  // A ref, because `running` changes only with the next render and a second press before that
  // would get through.
  const isInFlight = useRef(false);
  const [running, setRunning] = useState<string>();
  const [inCarts, setInCarts] = useState<CartEntry>();
  const [error, setError] = useState("");

  async function markSoldOut(allowCarts: boolean) {
    // The refresh runs after a failed write too. The error still reaches `answer`, which shows it,
    // and the toast and the closing are skipped.
    const { message } = await markTicketTypeSoldOut(eventId, type.id, allowCarts).finally(() =>
      refreshInventory(client, eventId, ["tickets", "tables"]),
    );
    if (message) showToast(message);
    onClose();
  }

  async function answer(choice: string) {
    if (isInFlight.current) return;
    // Comes after the check above, so the dialog can't be cancelled while a request runs.
    if (choice === "cancel") return onClose();
    isInFlight.current = true;
    setRunning(choice);
    setError("");
    try {
      // Only the first question looks at the carts. `clear` and `allow` skip this and differ in
      // the flag they send, false and true.
      const held = choice === "confirm" ? await fetchCartEntry(eventId, type.id) : undefined;
      if (held) setInCarts(held);
      else await markSoldOut(choice === "allow");
    } catch (failure) {
      setError(failureMessage(failure));
    }
    isInFlight.current = false;
    setRunning(undefined);
  }

  // Goes by buyers, not by `quantity`: one customer who holds three still gets the singular
  // wording.
  const isOneBuyer = inCarts?.customers === 1;
  const choices: ModalAction[] = inCarts
    ? [
        { value: "clear", label: t(isOneBuyer ? "clearCart" : "clearCarts"), variant: "secondary" },
        { value: "allow", label: t(isOneBuyer ? "allowPurchase" : "allowPurchases"), variant: "primary" },
      ]
    : [
        { value: "cancel", label: t("cancelButton") },
        { value: "confirm", label: t("soldOutButton"), variant: "primary" },
      ];
  const question = inCarts
    ? t(isOneBuyer ? "cartBuyersSingle" : "cartBuyersMultiple", { buyers: inCarts.customers, qty: inCarts.quantity })
    : sentences(t("soldOutMessage"), isWaitedFor(type, types, event) && t("deactivateMessage2"));

  return (
    <ActionModal
      key={inCarts ? "carts" : "question"}
      isOpen
      header={t("soldOutTitle")}
      content={
        <QuestionBody type={type} error={error}>
          {question}
        </QuestionBody>
      }
      actions={choices.map((choice) => ({ ...choice, loading: running === choice.value, disabled: !!running }))}
      onAction={answer}
      onClose={() => answer("cancel")}
    />
  );
}
