import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { ActionModal, type ModalAction } from "@/kit/dialogs/ActionModal";
import { sentences } from "@/kit/values/sentences";
import type { SaveQuestion } from "./save-questions";

/** "yes" and "no" both go on to save; "back" returns to the form. */
type Answer = "yes" | "no" | "back";

/** The event's currency as it is saved, and as it is about to be. */
type Currencies = Record<"before" | "after", string | undefined>;

/** Prices are kept in minor units, so this shows what becomes of one: £12.00 turns into ¥1,200. */
const SAMPLE_PRICE = 1200;

export function useSaveQuestion({ hasSales, flagSeatMapAllowed }: Event) {
  const mayAddTaxes = !hasSales;
  const { t } = useTranslation("events");
  const format = useFormat();
  const [asked, setAsked] = useState<Currencies & { question: SaveQuestion; resolve: (answer: Answer) => void }>();
  const ask = (question: SaveQuestion, currencies: Currencies) =>
    new Promise<Answer>((resolve) => setAsked({ ...currencies, question, resolve }));
  if (!asked) return { ask, dialog: null };

  const { question, resolve, before, after } = asked;
  const prices = { oldPrice: format.money(SAMPLE_PRICE, before), newPrice: format.money(SAMPLE_PRICE, after) };
  const text = (part: string) => t(`details.questions.${question}.${part}`, { before, after, ...prices });
  const actions: ModalAction[] = [{ value: "back", label: t("common:goBack"), variant: "ghost" }];
  if (question === "localTaxes" || question === "venueChanged") actions.push({ value: "no", label: text("no") });
  if (question !== "localTaxes" || mayAddTaxes) actions.push({ value: "yes", label: text("yes"), variant: "primary" });

  function answer(value?: string) {
    setAsked(undefined);
    resolve(value === "yes" || value === "no" ? value : "back");
  }

  const dialog = (
    <ActionModal
      isOpen
      size="md"
      header={text("title")}
      content={sentences(text("body"), question === "venueChanged" && flagSeatMapAllowed && text("seats"))}
      actions={actions}
      onAction={answer}
      onClose={answer}
    />
  );
  return { ask, dialog };
}
