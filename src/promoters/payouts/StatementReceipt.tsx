/*
 * Follows an order for statements from its first answer to its end, then shows the result. While
 * the order runs, it is polled and the dialog shows progress; afterwards it lists the statements
 * that were made and the payees that were skipped, with reasons. Whether the order is running
 * decides the text, the body and the look of the close button. Closing does not cancel anything
 * here: it only ends the display and has the lists read again.
 */
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { COMMISSION, type CommissionTenant } from "../commission-paths";
import { formatCommissionMoney } from "../commission/describe-commission";
import { isRunning, statementRequestQuery, type StatementRequest } from "./statement-requests";

/**
 * The reasons that have a text of their own. Others get the text under `other`, so an unknown
 * reason from the server never shows as a bare key.
 */
const SKIP_REASONS = ["nothing_ready", "nothing_owed"];

interface StatementReceiptProps {
  brand: CommissionTenant;
  /** The answer to the order; it is followed from there. */
  first: StatementRequest;
  onClose: () => void;
  onOpen: (statementId: string) => void;
}

export function StatementReceipt({ brand, first, onClose, onOpen }: StatementReceiptProps) {
  const { t } = useTranslation("promoterCommission");
  // The first answer serves as initial data, so progress shows at once. `enabled` looks at that
  // answer and not at later ones: an order that was already finished is not polled, and for a
  // running one `isBusy` decides when polling stops.
  const polled = usePolledQuery(
    { ...statementRequestQuery(brand, first.id), initialData: first, enabled: isRunning(first) },
    { isBusy: isRunning, every: 750, limit: 600_000 },
  );
  // Falls back to the first answer, so there is a request to show even when the query has no data.
  const request = polled.data ?? first;
  const { state, payees, done, statements, skipped } = request;
  // While this is true the effect below has a cleanup, and React runs it when the value turns
  // false or the dialog unmounts. An order that was finished from the start has no such cleanup
  // and so causes no refresh.
  const isGoingOn = isRunning(request);
  // The lists are read again when the work ends, or the dialog closes before that.
  useEffect(() => (isGoingOn ? () => void refresh({ path: COMMISSION }) : undefined), [isGoingOn]);

  // The number of payees can be missing or zero, and then the text leaves out the total and the
  // bar stays at 0 instead of dividing by zero. With 3 of 12 done the bar stands at 25.
  const progress = payees ? t("createStatements.making", { done, payees }) : t("createStatements.makingNoTotal");
  // A finished order may have made nothing, for instance if all payees were skipped. Zero then
  // selects the text that says so.
  const count = statements.length;
  // A made statement without a commission amount shows just its currency. A skipped row is keyed
  // by customer and currency together, since one customer may be skipped in more than one
  // currency.
  return (
    <BaseModal
      isOpen
      title={t("createStatements.title")}
      size="lg"
      onClose={onClose}
      actions={
        <Button variant={isGoingOn ? "tertiary" : "primary"} onClick={onClose}>
          {t(isGoingOn ? "common:close" : "createStatements.done")}
        </Button>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <p aria-live="polite" className="tw:font-semibold">
          {isGoingOn ? progress : count ? t("createStatements.made", { count }) : t("createStatements.madeNone")}
        </p>
        {isGoingOn ? (
          <>
            <ProgressBar value={payees ? (100 * done) / payees : 0} ariaLabel={progress} />
            <p className="tw:text-ink-soft">{t("createStatements.closeNote")}</p>
            {(polled.isError || polled.hasTimedOut) && (
              <Callout role="alert" iconName="warning">
                {t("createStatements.progressFailed")}
              </Callout>
            )}
          </>
        ) : (
          <>
            {state === "stopped" && <Callout iconName="warning">{t("createStatements.stopped")}</Callout>}
            <RecordList>
              {statements.map(({ id, person, commissionMinor, currency, exponent }) => (
                <RecordRow
                  key={id}
                  title={<span id={`made-statement-${id}`}>{person?.name || t("bankDetails.unnamed")}</span>}
                >
                  <span className="tw:tabular-nums">
                    {commissionMinor === null ? currency : formatCommissionMoney(commissionMinor, currency, exponent)}
                  </span>
                  <Button
                    variant="tertiary"
                    size="xs"
                    aria-describedby={`made-statement-${id}`}
                    onClick={() => {
                      // The receipt is closed before the statement is opened, so the two are not
                      // asked to be open together.
                      onClose();
                      onOpen(id);
                    }}
                  >
                    {t("createStatements.open")}
                  </Button>
                </RecordRow>
              ))}
            </RecordList>
            {skipped.length > 0 && (
              <Part title={t("createStatements.skippedTitle")}>
                <RecordList>
                  {skipped.map(({ customerId, name, currency, reason }) => (
                    <RecordRow
                      key={customerId + currency}
                      title={`${name || t("bankDetails.unnamed")} ${currency && `(${currency})`}`}
                    >
                      {t(`createStatements.skipped.${SKIP_REASONS.includes(reason) ? reason : "other"}`)}
                    </RecordRow>
                  ))}
                </RecordList>
              </Part>
            )}
          </>
        )}
      </div>
    </BaseModal>
  );
}
