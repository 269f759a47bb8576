/*
 * Shows one cardholder read-only in a dialog, and offers the status badge on its own for use in
 * tables. The dialog makes no request: it lays out the record it is given in titled sections for
 * general details, personal details, addresses and timestamps. Sections without data are left out,
 * while an empty email, phone number or name keeps its row and shows a dash.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { bankingStatusLabel } from "../../account/banking-status";
import { CopyValue } from "../../account/CopyValue";
import { FieldGroup } from "../controls/CardControlsEditor";
import { formatCardholderAddress, type Cardholder } from "./cardholder";

/**
 * Shared by the sections' lists so that their columns line up; narrow screens get one column.
 */
const COLUMNS = "tw:grid-cols-1 tw:sm:grid-cols-2";

/**
 * Only the label falls back to "UNKNOWN" for an empty status; the badge itself still receives the
 * status as it came.
 */
export const CardholderStatus = ({ status }: { status: string }) => (
  <StatusBadge status={status} text={bankingStatusLabel(status || "UNKNOWN")} />
);

/**
 * The dialog is open for as long as it is mounted, so the parent closes it by no longer rendering
 * it in response to onClose.
 */
export function CardholderDetailsModal({ cardholder, onClose }: { cardholder: Cardholder; onClose: () => void }) {
  const { t } = useTranslation("banking");
  const format = useFormat();
  const { cardholderId, type, status, email, mobileNumber, individual, createdAt, updatedAt } = cardholder;
  // Pairs each heading with its address so both render through the same block below, which skips a
  // pair without an address. The heading is also the React key, so the two translations must
  // differ. `as const` keeps the pairs as tuples, which lets the destructuring tell title from
  // address.
  const addresses = [
    [t("cardholderDetails.sectionPrimaryAddress"), cardholder.address],
    [t("cardholderDetails.sectionPostalAddress"), cardholder.postalAddress],
  ] as const;
  // The type's label is looked up by its lowercased code, with "status.unknown" as the second key
  // for a type that has no translation. The timestamps section appears if either moment is
  // present, and then both rows are shown.
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("cardholderDetails.modalTitle")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t("common.buttonClose")}
        </Button>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-6">
        <FieldGroup title={t("common.sectionGeneralInfo")}>
          <DefinitionList className={COLUMNS}>
            <DefinitionItem label={t("cardholderDetails.labelStatus")}>
              <CardholderStatus status={status} />
            </DefinitionItem>
            {type && (
              <DefinitionItem label={t("cardholderDetails.labelType")}>
                {t([`cardholderDetails.type.${type.toLowerCase()}`, "status.unknown"])}
              </DefinitionItem>
            )}
            <DefinitionItem label={t("common.labelEmail")}>{email || "—"}</DefinitionItem>
            <DefinitionItem label={t("cardholderDetails.labelMobileNumber")}>{mobileNumber || "—"}</DefinitionItem>
            <DefinitionItem label={t("cardholderDetails.labelCardholderId")} className="tw:col-span-full">
              <CopyValue mono value={cardholderId} label={t("cardholderDetails.labelCardholderId")} />
            </DefinitionItem>
          </DefinitionList>
        </FieldGroup>
        {individual && (
          <FieldGroup title={t("common.sectionPersonalInfo")}>
            <DefinitionList className={COLUMNS}>
              <DefinitionItem label={t("common.labelFirstName")}>{individual.name.firstName || "—"}</DefinitionItem>
              <DefinitionItem label={t("common.labelLastName")}>{individual.name.lastName || "—"}</DefinitionItem>
              {individual.dateOfBirth && (
                <DefinitionItem label={t("common.labelDateOfBirth")}>{individual.dateOfBirth}</DefinitionItem>
              )}
            </DefinitionList>
          </FieldGroup>
        )}
        {addresses.map(
          ([title, address]) =>
            address && (
              <FieldGroup key={title} title={title}>
                <p className="tw:whitespace-pre-line">{formatCardholderAddress(address)}</p>
              </FieldGroup>
            ),
        )}
        {(createdAt || updatedAt) && (
          <FieldGroup title={t("common.sectionTimestamps")}>
            <DefinitionList className={COLUMNS}>
              <DefinitionItem label={t("common.labelCreatedAt")}>{format.moment(createdAt)}</DefinitionItem>
              <DefinitionItem label={t("common.labelUpdatedAt")}>{format.moment(updatedAt)}</DefinitionItem>
            </DefinitionList>
          </FieldGroup>
        )}
      </div>
    </BaseModal>
  );
}
