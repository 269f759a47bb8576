/*
 * Shows the brand's banking account: its status, the business it belongs to and, until it is
 * active, what can be done next. The hook supplies the raw account and its status, and `parse`
 * reduces the account to the few details listed here. The card doesn't run the identity check
 * itself but tells its parent to start it.
 */
import { useTranslation } from "react-i18next";
import { parse, record, text } from "@/kernel/api/record";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { vaultOverviewWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { accountGateStatusMessage, bankingStatusLabel } from "../../account/banking-status";
import { CopyValue } from "../../account/CopyValue";
import { useBankingAccount } from "../../account/useBankingAccount";

const Details = record({
  id: text,
  createdAt: text,
  primaryContact: record({ email: text }),
  accountDetails: record({ businessDetails: record({ businessName: text }) }),
});

/**
 * Statuses not named here show as pending, so one that is new still gets a badge.
 */
const VARIANTS: Record<string, BadgeVariant> = { ACTIVE: "success", SUSPENDED: "danger" };

export function AccountCard({ brandId, onStartIdentityCheck }: { brandId: string; onStartIdentityCheck: () => void }) {
  const { t } = useTranslation("vault", { keyPrefix: "home.account" });
  const { t: tBanking } = useTranslation("banking");
  const format = useFormat();
  const { account, status, isActive, isFetching, fetchAccount } = useBankingAccount(brandId);
  // Without an account an empty object is parsed, and the nested reads below rely on the record
  // filling in its inner parts. Empty values then show as a dash.
  const { id, createdAt, primaryContact, accountDetails } = parse(Details, account?.account ?? {});
  // Needs both the right to move money and a status that waits for the brand. In other inactive
  // states just the refresh button is left. `CREATED` starts the check, `ACTION_REQUIRED`
  // continues it, and the button's text follows that difference.
  const mayCheck = useMay("brand.moveMoney") && (status === "CREATED" || status === "ACTION_REQUIRED");
  return (
    <Card
      title={tBanking("accountInfo.cardTitle")}
      rightAction={<Badge variant={VARIANTS[status] ?? "pending"} text={bankingStatusLabel(status)} />}
      data-walkthrough={vaultOverviewWalkthrough.anchors.account}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {!isActive && (
        <p aria-live="polite" className="tw:text-sm">
          {accountGateStatusMessage(status)}
        </p>
      )}
      <DefinitionList>
        <DefinitionItem label={t("business")}>{accountDetails.businessDetails.businessName || "—"}</DefinitionItem>
        <DefinitionItem label={t("email")} className="tw:sm:col-span-2">
          {primaryContact.email || "—"}
        </DefinitionItem>
        <DefinitionItem label={t("opened")}>{format.day(createdAt)}</DefinitionItem>
        <DefinitionItem label={t("id")}>{id ? <CopyValue value={id} label={t("id")} mono /> : "—"}</DefinitionItem>
      </DefinitionList>
      {!isActive && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {mayCheck && (
            <Button onClick={onStartIdentityCheck}>{t(status === "CREATED" ? "startCheck" : "continueCheck")}</Button>
          )}
          <Button variant="tertiary" isLoading={isFetching} onClick={() => void fetchAccount()}>
            {tBanking("common.buttonRefresh")}
          </Button>
        </div>
      )}
    </Card>
  );
}
