/*
 * Shows a short read-only summary of the profile with a note about verification. It takes the form
 * values through applicationOf first, and reads the business, revenue and people from that result
 * instead of the raw form.
 */
import { useTranslation } from "react-i18next";
import { resolveClientName } from "@/kernel/client-name";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { formatBankingMoney, readMoney } from "../../money/amounts";
import { businessOf, peopleOf } from "../profile";
import { applicationOf, revenueOf, type ProfileValues } from "../profile-edits";

export function ProfileReviewStep() {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const profile = applicationOf(useForm<ProfileValues>().values);
  const { business_name: name, business_structure: structure, business_address: address } = businessOf(profile);
  const { amount, currency } = revenueOf(profile);
  // Each key is also the end of a text key under "review", and the order here is the order on
  // screen, so a new row needs a matching text. Empty values are shown as a dash. A location with
  // only a state has no stray comma, and revenue without a currency is read as USD.
  const rows = {
    legalName: name,
    structure: structure && t(`businessStructures.${structure}`),
    location: [address.suburb, address.state].filter(Boolean).join(", "),
    monthlyRevenue: formatBankingMoney(readMoney(amount, currency || "USD")),
    people: t("review.peopleCount", { count: peopleOf(profile).length }),
    contact: profile.primary_contact.email,
  };
  return (
    <>
      <DefinitionList>
        {Object.entries(rows).map(([key, value]) => (
          <DefinitionItem key={key} label={t(`review.${key}`)}>
            {value || "—"}
          </DefinitionItem>
        ))}
      </DefinitionList>
      <Callout iconName="info">{t("review.verificationNote", { clientName: resolveClientName() })}</Callout>
    </>
  );
}
