/*
 * Lays out the form for an event's NFT contract in settings cards. The fields are tied to the
 * surrounding form by name, so `ContractFields` has to be rendered inside a form that holds
 * `NftContractFormValues`. `TokenFields` is drawn once for the token's first look and, while the
 * after-scan toggle is on, a second time for the other look. Locking covers name, symbol, network
 * and owner address; minting, royalties and token details stay editable.
 */
import { useTranslation } from "react-i18next";
import { UploadField } from "@/kernel/form/upload-fields";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, RadioField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { isEvmAddress } from "@/kit/values/evm-address";
import { toWebAddress } from "@/kit/values/web-address";
import { SettingsCard } from "../cards/SettingsCard";
import type { NftContractFormValues } from "./contract";
import { MetaMaskConnectIcon } from "./MetaMaskConnectIcon";

/**
 * Maps the four roles in `TokenFields` to the form fields that hold them. The values have to be
 * spelled like the keys of `NftContractFormValues`, since they are used as field names.
 */
const LOOKS = {
  first: { image: "image", name: "tokenName", description: "description", url: "externalUrl" },
  afterScan: {
    image: "afterScanImage",
    name: "afterScanTokenName",
    description: "afterScanDescription",
    url: "afterScanExternalUrl",
  },
};

/**
 * Draws one look without knowing which: `names` decides what it reads and writes. Both entries of
 * `LOOKS` have the same shape, so the type of the first fits either. The link's `check` gives a
 * message only when `toWebAddress` can't make an address of the text.
 */
function TokenFields({ names }: { names: (typeof LOOKS)["first"] }) {
  const { t } = useTranslation("events", { keyPrefix: "nft" });
  // Goes by the ending of the current value, in any case: "clip.MP4" counts as video, while
  // "clip.mp4?v=2" doesn't, because the ending must be last. A missing value is read as empty text
  // and so isn't a video. The result picks the `filetype` passed to the upload field.
  const isVideo = /\.(mp4|mov|webm)$/i.test(useForm<Record<string, string>>().values[names.image] ?? "");
  return (
    <>
      <FieldRow>
        <TextField name={names.name} label={t("tokenNameLabel")} hint={t("tokenNameTooltip")} required />
        <TextField
          name={names.url}
          type="url"
          label={t("externalUrlLabel")}
          hint={t("externalUrlTooltip")}
          check={(url) => !toWebAddress(url) && t("invalidUrl")}
        />
      </FieldRow>
      <TextAreaField name={names.description} label={t("descriptionLabel")} hint={t("descriptionTooltip")} />
      <UploadField
        name={names.image}
        label={t("photoVideoLabel")}
        title={t("uploadPhotoVideo")}
        accept="image/*,video/*"
        filetype={isVideo ? "archive" : undefined}
      />
    </>
  );
}

/** `isLocked`: what the chain holds of the contract can't change any more. */
export function ContractFields({ isLocked }: { isLocked: boolean }) {
  const { t } = useTranslation("events", { keyPrefix: "nft" });
  // `set` lets the wallet button write to the same `address` value that the text field edits. The
  // button is left out when locked, because `disabled` on the text field wouldn't stop it from
  // changing the value. `values.afterScan` follows the toggle at once, before anything is saved.
  const { values, set } = useForm<NftContractFormValues>();
  // Spread into the four fields that are subject to the lock. A new field that must not change
  // after deployment needs it too.
  const fixed = { required: true, disabled: isLocked };
  return (
    <>
      <SettingsCard title={t("generalTitle")} subtitle={t(isLocked ? "locked" : "generalSubtitle")}>
        <FieldRow>
          <TextField
            {...fixed}
            name="name"
            label={t("collectionNameLabel")}
            hint={t("collectionNameTooltip")}
            placeholder={t("collectionNameHelper")}
          />
          <TextField
            {...fixed}
            name="symbol"
            label={t("collectionSymbolLabel")}
            hint={t("collectionSymbolTooltip")}
            placeholder={t("collectionSymbolHelper")}
          />
          <SelectField
            {...fixed}
            name="networkType"
            label={t("networkLabel")}
            options={[
              { value: "ethereum", label: t("networkEthereum") },
              { value: "polygon", label: t("networkPolygon") },
            ]}
          />
        </FieldRow>
        <TextField
          {...fixed}
          name="address"
          label={t("ownerAddressLabel")}
          hint={t("ownerAddressTooltip")}
          placeholder="0x…"
          clean={(typed) => typed.trim()}
          check={(address) => !isEvmAddress(address) && t("invalidAddress")}
        />
        {!isLocked && <MetaMaskConnectIcon onConnect={(account) => set("address", account)} />}
      </SettingsCard>
      <SettingsCard title={t("mintingTitle")}>
        <RadioField
          name="mintTime"
          label={t("mintTimeLabel")}
          options={[
            { value: "buy", label: t("mintTimeBuy") },
            { value: "scan", label: t("mintTimeScan") },
          ]}
        />
        <FieldRow>
          <NumberField
            name="secondarySalesRoyalties"
            label={t("secondarySalesRoyaltiesLabel")}
            hint={t("secondarySalesRoyaltiesTooltip")}
            max={100}
            decimals={2}
            required
          />
        </FieldRow>
      </SettingsCard>
      <SettingsCard title={t("detailsTitle")}>
        <TokenFields names={LOOKS.first} />
        <ToggleField name="afterScan" label={t("afterScanToggle")} />
      </SettingsCard>
      {values.afterScan && (
        <SettingsCard title={t("detailsAfterScanTitle")}>
          <TokenFields names={LOOKS.afterScan} />
        </SettingsCard>
      )}
    </>
  );
}
