/*
 * Builds the question to confirm before campaigns are sent, from the suggestions about to be
 * approved. The hook returns a function that works for one suggestion or for many, and gives
 * undefined where none of them is a campaign, as there is nothing to ask then.
 */
import { useTranslation } from "react-i18next";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import type { ConfirmRequest } from "@/kit/dialogs/useConfirm";
import { labelled } from "@/kit/values/labelled";
import type { AssistantSuggestion } from "./assistant-suggestion";

/** What is asked before an approval writes to fans, which nobody can take back. */
export function useSendingQuestion() {
  const { t } = useTranslation("socialAssistant");
  return function questionFor(suggestions: readonly AssistantSuggestion[]): ConfirmRequest | undefined {
    // The empty array makes `flatMap` drop the suggestions of other kinds.
    const campaigns = suggestions.flatMap(({ payload }) => (payload.kind === "campaign" ? payload.campaign : []));
    if (!campaigns.length) return undefined;
    // The set keeps one notice per event: three campaigns for two events give three list items but
    // two notices.
    const eventIds = new Set(campaigns.map(({ eventId }) => eventId));
    return {
      title: t("sending.title"),
      message: t("sending.message"),
      details: (
        <>
          <ul>
            {campaigns.map(({ name, audienceSummary }, place) => (
              <li key={place} className="tw:wrap-anywhere">
                {labelled(name, audienceSummary)}
              </li>
            ))}
          </ul>
          {[...eventIds].map((id) => (
            <UnpublishedNotice key={id} eventId={id} />
          ))}
        </>
      ),
      confirmLabel: t("sending.confirm"),
      cancelLabel: t("sending.notYet"),
    };
  };
}
