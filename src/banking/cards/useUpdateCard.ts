/*
 * Posts a change to one card's update path and wraps such writes in a hook with shared defaults
 * for the summary, the refresh and the failure text. Callers supply the write itself and may use
 * `updateCard` for it. Their options are spread last, so one with the same name replaces the
 * default.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode, failureStatus } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { vaultPaymentsKeys } from "../banking-keys";
import { bankingPath } from "../requests/banking-reads";
import { useBankingWrite, type BankingAttempt, type BankingWriteOptions } from "../useBankingWrite";
import { cardPath, type IssuedCard } from "./card";

export interface OpenCard {
  brandId: string;
  card: IssuedCard;
}

export const updateCard = ({ brandId, card }: OpenCard, change: object, attempt: BankingAttempt) =>
  apiClient.post(bankingPath(brandId, `${cardPath(card.cardId)}/update`), change, attempt);

/** A change of one card. Whether it succeeds or not, the card is read again. */
export function useUpdateCard<Input = void, Answer = unknown>(
  { brandId, card }: OpenCard,
  options: Omit<BankingWriteOptions<Input, Answer>, "brandId">,
) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "cards.errors" });
  return useBankingWrite<Input, Answer>({
    brandId,
    summary: () => ({ kind: "changeCard", cardName: card.nickName.trim() || undefined }),
    refreshes: { queryKey: vaultPaymentsKeys.cardsRoot(brandId) },
    // Choosing the message also rereads this card, so a caller that passes its own `failure` takes
    // over that reread as well. A 403 is tested first and wins over the failure code.
    failure(failure) {
      void refresh({ queryKey: vaultPaymentsKeys.card(brandId, card.cardId) });
      if (failureStatus(failure) === 403) return t("forbidden");
      return failureCode(failure) === "EVENT_NOT_FOUND" ? t("eventNotFound") : t("updateFailed");
    },
    ...options,
  });
}
