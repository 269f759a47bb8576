/*
 * A form dialog that sends a listing request to another brand, which the user names either by the
 * link of one of its events or by searching for it. The choice in `how` decides which field is
 * shown and which one is sent. An earlier request can prefill the brand and the note, so asking
 * again needs little typing.
 */
import { useTranslation } from "react-i18next";
import { brandSource } from "@/brands/BrandPicker";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SearchField } from "@/kernel/pickers/SearchSelect";
import { RadioField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { toWebAddress } from "@/kit/values/web-address";
import type { BrandListing } from "../listing-requests";
import type { PanelProps } from "../editor/panels";
import { useBrandListingMutations } from "./useBrandListingMutations";

interface AskBrandDialogProps extends Pick<PanelProps, "brandId" | "site"> {
  /** An earlier request to the same brand. */
  again?: BrandListing;
  /**
   * Handed to the form dialog, which decides when to call it.
   */
  onClose: () => void;
}

/** Asks another brand whether the website may list its events. */
export function AskBrandDialog({ brandId, site, again, onClose }: AskBrandDialogProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "otherBrands.askDialog" });
  const { request } = useBrandListingMutations(brandId, site.id);
  const platform = site.platformName;
  // Holds the earlier brand with its name, so the search field has a label for the prefilled id.
  // The list is empty without an earlier request or when that request has no brand id.
  const known = again?.brand.id ? [{ value: again.brand.id, label: again.brand.name }] : [];
  const ways = (["byLink", "byBrand"] as const).map((value) => ({ value, label: t(value) }));
  // Starts with the brand search if the earlier brand is known and with the link otherwise; an
  // earlier note is kept in both cases. The search leaves out the asking brand itself, and the
  // link hint names the platform only when the site has a name for it.
  return (
    <FormDialog
      title={t("title")}
      submitLabel={t("send")}
      initialValues={{
        how: known.length ? "byBrand" : ("byLink" as (typeof ways)[number]["value"]),
        event_url: "",
        brand_id: known[0]?.value ?? "",
        note: again?.note ?? "",
      }}
      onSubmit={({ how, event_url, brand_id, note }) => {
        // Sends the field of the chosen way alone, so text left in the other one after switching
        // has no effect. The picked brand id is text in the form and a number in the request.
        const found = how === "byLink" ? { event_url: event_url.trim() } : { brand_id: Number(brand_id) };
        return request({ ...found, note: note.trim() });
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <p>{t("intro")}</p>
          <RadioField name="how" label={t("howLabel")} options={ways} />
          {values.how === "byLink" ? (
            <TextField
              name="event_url"
              label={t("linkLabel")}
              hint={platform ? t("linkHint", { platform }) : t("linkHintUnnamed")}
              placeholder={t("linkPlaceholder")}
              inputMode="url"
              autoCapitalize="none"
              spellCheck={false}
              required
              check={(text) => !toWebAddress(text) && t("linkHintUnnamed")}
            />
          ) : (
            <SearchField
              name="brand_id"
              label={t("brandLabel")}
              hint={t("brandHint")}
              placeholder={t("brandPlaceholder")}
              source={brandSource}
              known={known}
              filter={({ value }) => value !== brandId}
              required
            />
          )}
          <TextAreaField name="note" label={t("messageLabel")} hint={t("messageHint")} maxLength={500} />
        </>
      )}
    </FormDialog>
  );
}
