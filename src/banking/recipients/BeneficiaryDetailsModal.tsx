/*
 * Shows one saved recipient, read only, in three groups of facts: who it is, the bank details and
 * the address. The modal loads the record by its id and hands it to the details once it is there.
 * These turn codes into words and pass label and value pairs on, and the group component drops the
 * pairs that have no value. So the details can list every field they know without testing each
 * one.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useLocale } from "@/kernel/format/useLocale";
import { countryName, findCountry } from "@/kernel/places/countries";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Part } from "@/kit/layout/Part";
import { LoadState } from "@/kit/status/LoadState";
import { comma } from "@/kit/values/sentences";
import { useBeneficiary, type Beneficiary } from "./beneficiary";
import { CopyValue } from "../account/CopyValue";
import { BeneficiaryTrustBadge } from "./beneficiary-cells";
import { ENTITY_TYPES, TRANSFER_METHODS } from "./BeneficiaryFields";

/** Facts by their labels. Those without a value are left out. */
function Facts({ title, facts }: { title: string; facts: [label: string, value: ReactNode][] }) {
  // Truthiness decides, so null, undefined and empty text all go.
  const known = facts.filter(([, value]) => value);
  // With nothing left the heading goes too. The first group below keeps at least its trust row,
  // since an element counts as a value.
  if (!known.length) return null;
  return (
    <Part title={title} className="tw:border-line tw:not-first:mt-4 tw:not-first:border-t tw:not-first:pt-4">
      <DefinitionList>
        {known.map(([label, value]) => (
          <DefinitionItem key={label} label={label}>
            {value}
          </DefinitionItem>
        ))}
      </DefinitionList>
    </Part>
  );
}

function Details({ recipient }: { recipient: Beneficiary }) {
  const { t } = useTranslation("banking", { keyPrefix: "beneficiaryDetails" });
  const { t: banking } = useTranslation("banking");
  const format = useFormat();
  const locale = useLocale();
  // What is left in `who` is the identity: entity type, names and date of birth.
  const { address, bank_details: bank, ...who } = recipient.beneficiary;
  // With no methods the joined text below is empty, so that row is dropped like any other without
  // a value.
  const methods = recipient.transferMethods.map((method) => banking(`beneficiaryForm.${TRANSFER_METHODS[method]}`));
  // An empty value is passed on as it is. Wrapping it in CopyValue regardless would make it an
  // element, which is truthy, and the row would stay with nothing to copy.
  const copyable = (label: string, value: string | null | undefined): [string, ReactNode] => [
    label,
    value && <CopyValue mono label={label} value={value} />,
  ];
  // The translation key uses the code in lower case. A code without a translation is made readable
  // instead: "bank_code" becomes "BANK CODE". A missing code passes through, and its row is
  // dropped.
  const codeName = (code: string | null | undefined) =>
    code &&
    banking(`globalAccounts.detailsModal.routing.${code.toLowerCase()}`, {
      defaultValue: code.replaceAll("_", " ").toUpperCase(),
    });
  // A code that the country list doesn't have is shown as it stands rather than hidden.
  function country(code: string | null | undefined) {
    const found = findCountry(code);
    return found ? countryName(found, locale) : code;
  }
  return (
    <div>
      <Facts
        title={t(who.entity_type === "PERSONAL" ? "sectionPersonalInfo" : "sectionCompanyInfo")}
        facts={[
          [t("labelCompanyName"), who.company_name],
          [banking("common.labelFirstName"), who.first_name],
          [banking("common.labelLastName"), who.last_name],
          [banking("common.labelDateOfBirth"), who.date_of_birth && format.venueDay(who.date_of_birth)],
          [t("labelNickname"), recipient.nickname],
          [t("labelEntityType"), who.entity_type && banking(`beneficiaryForm.${ENTITY_TYPES[who.entity_type]}`)],
          [t("labelTrust"), <BeneficiaryTrustBadge key="trust" recipient={recipient} />],
          copyable(t("labelBeneficiaryId"), recipient.id),
        ]}
      />
      <Facts
        title={t("sectionBankingDetails")}
        facts={[
          [t("labelAccountName"), bank.account_name],
          copyable(t("labelAccountNumber"), bank.account_number),
          copyable(t("labelIban"), bank.iban),
          copyable(t("labelSwiftCode"), bank.swift_code),
          [t("labelRoutingCodeType"), codeName(bank.account_routing_type1)],
          copyable(t("labelRoutingCodeValue"), bank.account_routing_value1),
          [t("labelRoutingCodeSubType"), codeName(bank.account_routing_type2)],
          copyable(t("labelRoutingCodeSubValue"), bank.account_routing_value2),
          [t("labelBankName"), bank.bank_name],
          [t("labelBankCountry"), country(bank.bank_country_code)],
          [t("labelCurrency"), bank.account_currency],
          [t("labelTransferMethods"), methods.join(comma())],
          [t("labelClearingSystem"), bank.local_clearing_system],
          [t("labelAccountCategory"), bank.bank_account_category],
        ]}
      />
      <Facts
        title={t("sectionAddress")}
        facts={[
          [banking("common.labelStreetAddress"), address.street_address],
          [banking("common.labelCity"), address.city],
          [t("labelState"), address.state],
          [t("labelPostcode"), address.postcode],
          [banking("common.labelCountry"), country(address.country_code)],
        ]}
      />
    </div>
  );
}

interface Props {
  brandId: string;
  beneficiaryId: string;
  /**
   * Leave it out and there is no edit button, which is how a caller withholds editing.
   */
  onEdit?: () => void;
  onClose: () => void;
}

export function BeneficiaryDetailsModal({ brandId, beneficiaryId, onEdit, onClose }: Props) {
  const { t } = useTranslation("banking");
  const recipient = useBeneficiary(brandId, beneficiaryId);
  // Close is offered from the start. Edit waits for the record, because only the record tells
  // whether this is a promoter recipient, and those can't be edited from here.
  const actions = (
    <>
      <Button variant="tertiary" onClick={onClose}>
        {t("common.buttonClose")}
      </Button>
      {onEdit && recipient.data && !recipient.data.promoterRecipient && (
        <Button onClick={onEdit}>{t("common.menuEdit")}</Button>
      )}
    </>
  );
  // The record reaches Details through LoadState, so Details needs no case for a missing one.
  return (
    <BaseModal isOpen size="lg" title={t("beneficiaryDetails.modalTitle")} actions={actions} onClose={onClose}>
      <LoadState of={recipient}>{(found) => <Details recipient={found} />}</LoadState>
    </BaseModal>
  );
}
