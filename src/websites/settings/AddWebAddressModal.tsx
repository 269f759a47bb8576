/*
 * Asks for one label, shows the address it would give while the user types, and hands it to
 * `addAddress`. The label is cleaned in two steps: `cleanLabel` works on the typed text, and
 * submitting cuts hyphens off the end. These have to survive typing, or "my-shop" could not be
 * entered past "my". A label with nothing left is passed on as undefined.
 */
import { useTranslation } from "react-i18next";
import { appConfig } from "@/kernel/config";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextField } from "@/kit/form/TextField";
import { cleanTypedSlug } from "@/kit/values/slug";
import type { useDomainMutations } from "./useDomainMutations";

interface AddWebAddressModalProps extends Pick<ReturnType<typeof useDomainMutations>, "addAddress"> {
  isOpen: boolean;
  onClose: () => void;
}

/**
 * DNS allows no more than 63 characters between two dots.
 */
const LONGEST_LABEL = 63;
/**
 * Hyphens at the start go before the cut, so they don't use up any of the 63 characters.
 */
const cleanLabel = (typed: string) => cleanTypedSlug(typed).toLowerCase().replace(/^-+/, "").slice(0, LONGEST_LABEL);

/** Adds an address below the platform's own. */
export function AddWebAddressModal({ isOpen, addAddress, onClose }: AddWebAddressModalProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "webAddress.modal" });
  return (
    <FormDialog
      isOpen={isOpen}
      title={t("title")}
      submitLabel={t("create")}
      size="sm"
      draftName={false}
      initialValues={{ label: "" }}
      onSubmit={({ label }) => addAddress(label.replace(/-+$/, "") || undefined)}
      onClose={onClose}
    >
      {({ values: { label } }) => (
        <>
          <TextField
            name="label"
            label={t("label")}
            placeholder={t("labelPlaceholder")}
            autoCapitalize="none"
            spellCheck={false}
            clean={cleanLabel}
            isFirst
          />
          <div>
            <p className="tw:text-sm tw:text-ink-soft">{t("preview")}</p>
            <p className="tw:font-medium tw:wrap-anywhere">
              {label || t("previewPlaceholder")}.{appConfig.SITE_DOMAIN}
            </p>
          </div>
          <p className="tw:text-sm tw:text-ink-soft">{t("hint")}</p>
        </>
      )}
    </FormDialog>
  );
}
