/*
 * Draws the parts of a card payment that lists and details have in common: the card, the amount,
 * the status badges and a file's row. Each component takes a record or a status and leaves labels,
 * money and variants to the shared helpers. Only the card may need a request of its own, when the
 * payment names it by id alone.
 */
import { useQuery } from "@tanstack/react-query";
import { X } from "lucide-react";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { wholeQuery } from "@/kernel/cache/queries";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { formatBankingMoney } from "../../money/amounts";
import { bankingStatusLabel } from "../../account/banking-status";
import { cardsQuery, maskCardNumber } from "../card";
import { cardTransactionDisplay, moneyOf, type CardTransaction } from "./card-transaction";

/** Where the bank sends its id alone, the card is found among the brand's. */
export function PaymentCard({ payment }: { payment: CardTransaction }) {
  const { cardId, cardNickname, maskedCardNumber } = payment;
  // A payment that brings a nickname or number needs no lookup, so the query stays off for it.
  // Rows that do need it share one cached list: two such payments lead to one request.
  const isUnnamed = !!cardId && !cardNickname && !maskedCardNumber;
  const { data, isLoading } = useQuery({ ...wholeQuery(cardsQuery(useOpenBrand().id)), enabled: isUnnamed });
  const saved = isUnnamed ? data?.find((card) => card.cardId === cardId) : undefined;
  const number = saved?.cardNumber ?? maskedCardNumber;
  // Masking also runs over a number that is already masked, as only its last four digits are used.
  // The filter drops a missing part, so no stray space is left.
  const card = [saved?.nickName ?? cardNickname, number && maskCardNumber(number)].filter(Boolean).join(" ");
  return card || (isLoading ? "…" : "—");
}

/** Struck through where no money was taken, or it was given back. */
export function PaymentAmount({ payment }: { payment: CardTransaction }) {
  const amount = formatBankingMoney(moneyOf(payment));
  return ["DECLINED", "FAILED", "REVERSED", "EXPIRED"].includes(payment.status) ? <s>{amount}</s> : amount;
}

export const PaymentStatus = ({ payment }: { payment: CardTransaction }) => (
  <Badge variant={cardTransactionDisplay(payment).variant} text={bankingStatusLabel(payment.status || "UNKNOWN")} />
);

/**
 * WON and LOST are final and have words of their own. The rest, an empty status included, show as
 * pending.
 */
export function DisputeStatus({ status }: { status: string }) {
  const { t } = useTranslation("banking", { keyPrefix: "dispute.status" });
  if (status === "WON") return <Badge variant="success" text={t("won")} />;
  if (status === "LOST") return <Badge variant="danger" text={t("lost")} />;
  return <Badge variant="pending" text={bankingStatusLabel(status || "UNKNOWN")} />;
}

export function FileRow({
  name,
  onRemove,
  children = name,
}: {
  name: string;
  /**
   * Without it the row has no remove button. The button's spoken label uses name even when
   * children replace the visible text.
   */
  onRemove?: () => void;
  children?: ReactNode;
}) {
  const { t } = useTranslation("banking");
  return (
    <div className="tw:flex tw:items-center tw:justify-between tw:gap-2">
      <span className="tw:min-w-0 tw:wrap-anywhere">{children}</span>
      {onRemove && (
        <Button
          variant="tertiary"
          size="xs"
          aria-label={t("transactions.team.removeFile", { name })}
          onClick={onRemove}
        >
          <X size={16} aria-hidden />
        </Button>
      )}
    </div>
  );
}
