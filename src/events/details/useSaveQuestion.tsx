import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ActionModal, type ModalAction } from "@/kit/dialogs/ActionModal";
import type { SaveQuestion } from "./save-questions";

/** "yes" and "no" both go on to save; "back" returns to the form. */
type Answer = "yes" | "no" | "back";

export function useSaveQuestion(mayAddTaxes: boolean) {
  const { t } = useTranslation("events");
  const [asked, setAsked] = useState<{ question: SaveQuestion; resolve: (answer: Answer) => void }>();
  const ask = (question: SaveQuestion) => new Promise<Answer>((resolve) => setAsked({ question, resolve }));
  if (!asked) return { ask, dialog: null };

  const { question, resolve } = asked;
  const text = (part: string) => t(`details.questions.${question}.${part}`);
  const actions: ModalAction[] = [{ value: "back", label: t("common:goBack"), variant: "ghost" }];
  if (question !== "locationDisclosure") actions.push({ value: "no", label: text("no") });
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
      content={text("body")}
      actions={actions}
      onAction={answer}
      onClose={answer}
    />
  );
  return { ask, dialog };
}
