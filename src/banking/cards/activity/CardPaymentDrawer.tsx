/*
 * Shows one card payment in a side drawer: amount, status, failure reason, basic facts, and the
 * team's receipts, notes and problem report. The payment is fetched by its id and not taken from
 * the table row, so the drawer needs nothing but the id to open. The title is worked out before
 * the payment has loaded, whereas the body waits for LoadState. The sections share the loaded
 * payment and one permission flag.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { vaultCardReceiptsWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { CopyValue } from "../../account/CopyValue";
import {
  cardTransactionDisplay,
  failureReasonKey,
  mayHaveReceipt,
  merchantOf,
  transactionQuery,
} from "./card-transaction";
import { PaymentAmount, PaymentCard, PaymentStatus } from "./payment-display";
import { NotesSection, ProblemSection, ReceiptsSection } from "./team-sections";

interface Props {
  brandId: string;
  transactionId: string;
  onClose: () => void;
}

export function CardPaymentDrawer({ brandId, transactionId, onClose }: Props) {
  const { t } = useTranslation("banking");
  const format = useFormat();
  // Decided once and passed to all three team sections, so they agree on whether the user can
  // manage this payment. The sections are rendered either way and get the flag as a prop.
  const canManage = useMay("brand.moveMoney");
  const detail = useQuery(transactionQuery(brandId, transactionId));
  // Needed apart from LoadState's children because the title and the walkthrough sit outside them
  // and must cope with a payment that is still undefined.
  const shown = detail.data;
  // There are two different fallbacks: the unknown type label until the payment is there, and the
  // generic merchant text once it has loaded without a merchant name. The result also goes to
  // ProblemSection, which is rendered only after loading and so never gets the first one.
  const merchant = shown ? merchantOf(shown) || t("transactions.fallbackMerchant") : t("transactions.type.unknown");
  // Waits for the payment as well as the permission, since the sections are not on screen before
  // it has loaded.
  useWalkthrough(vaultCardReceiptsWalkthrough, { enabled: canManage && !!shown, skipIfActive: true });
  // The card cell becomes a link only if the payment has a card id; otherwise the same card
  // display stands alone. The id is encoded because it goes into a query string, where a character
  // such as & would cut it short. The receipts section depends on mayHaveReceipt, the same test
  // that the table's receipt column uses, while notes and problems appear for every payment.
  return (
    <Drawer open title={merchant} panelClassName="tw:w-[520px]" onClose={onClose}>
      <LoadState of={detail}>
        {(payment) => (
          <div className="tw:flex tw:flex-col tw:gap-4">
            <div className="tw:flex tw:items-center tw:gap-3">
              <span className="tw:text-2xl tw:font-semibold">
                <PaymentAmount payment={payment} />
              </span>
              <PaymentStatus payment={payment} />
            </div>
            {payment.failureReason && (
              <Callout iconName="error-circle">{t(failureReasonKey(payment.failureReason))}</Callout>
            )}
            <DefinitionList className="tw:grid-cols-2">
              <DefinitionItem label={t("transactions.column.date")}>
                {format.moment(payment.transactionDate)}
              </DefinitionItem>
              <DefinitionItem label={t("transactions.column.type")}>
                {t(cardTransactionDisplay(payment).typeLabelKey)}
              </DefinitionItem>
              <DefinitionItem label={t("transactions.column.card")}>
                {payment.cardId ? (
                  <Link
                    className="tw:link"
                    to={`/brand/${brandId}/banking/cards?card=${encodeURIComponent(payment.cardId)}`}
                  >
                    <PaymentCard payment={payment} />
                  </Link>
                ) : (
                  <PaymentCard payment={payment} />
                )}
              </DefinitionItem>
              <DefinitionItem label={t("transactions.details.id")}>
                <CopyValue mono value={payment.transactionId} label={t("transactions.details.id")} />
              </DefinitionItem>
            </DefinitionList>
            {mayHaveReceipt(payment) && <ReceiptsSection {...{ brandId, payment, canManage }} />}
            <NotesSection {...{ brandId, payment, canManage }} />
            <ProblemSection {...{ brandId, payment, canManage, merchant }} />
          </div>
        )}
      </LoadState>
    </Drawer>
  );
}
