import { useTranslation } from "react-i18next";
import { TagsField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";

type NftAddresses = Record<"ethereum" | "polygon" | "mainnet", string[]>;

const CHAINS = [
  { name: "ethereum", label: "nftForm.ethereumLabel", placeholder: "nftForm.addContractPlaceholder" },
  { name: "polygon", label: "nftForm.polygonLabel", placeholder: "nftForm.addContractPlaceholder" },
  { name: "mainnet", label: "nftLists.solanaMainnetLabel", placeholder: "nftLists.addAddressPlaceholder" },
] as const;

/** The NFTs that admit their holders: on Ethereum and Polygon, or on Solana. */
export function NftAddressFields() {
  const { t } = useTranslation("events");
  const { values } = useForm<NftAddresses>();
  const hasEvm = values.ethereum.length + values.polygon.length > 0;
  // A list that has entries stays open, so that a stored mix of chains can be undone.
  const isShut = (name: keyof NftAddresses) =>
    !values[name].length && (name === "mainnet" ? hasEvm : values.mainnet.length > 0);
  return (
    <>
      {CHAINS.some(({ name }) => !values[name].length) && (
        <p className="tw:text-sm tw:text-ink-soft">
          {t("nftCard.instructionsBefore")} <b>{t("nftCard.instructionsOr")}</b> {t("nftCard.instructionsAfter")}
        </p>
      )}
      {CHAINS.map(({ name, label, placeholder }) => (
        <TagsField
          key={name}
          allowSpaces={false}
          name={name}
          label={t(label)}
          placeholder={t(placeholder)}
          disabled={isShut(name)}
        />
      ))}
    </>
  );
}
