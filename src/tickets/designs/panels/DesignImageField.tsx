/*
 * Lets the user choose an image by upload, by address or as the brand logo, and reports the choice
 * as one string. An empty string means no image, and `BRAND_LOGO` is a marker that stands in place
 * of an address. `ImageUploader` does the upload alone and can be used by itself;
 * `DesignImageField` adds the address input, the brand logo and the error message around it.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { useAwaitedUpload } from "@/kernel/form/useAwaitedUpload";
import { useUpload } from "@/kernel/uploads/useUpload";
import { Button } from "@/kit/actions/Button";
import { FileUploader } from "@/kit/files/FileUploader";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { BRAND_LOGO, isWebAddress } from "../design-document";
import type { ControlProps } from "./design-fields";

/** The design can't be saved while a picture is on its way. */
export function ImageUploader({ value, onChange }: { value?: string; onChange: (address: string) => void }) {
  // Makes the uploaded file's address absolute. A path such as `/a.png` is completed with the
  // page's own origin, while an address that is already absolute keeps its host.
  const upload = useUpload((address) => onChange(new URL(asset(address), location.href).href));
  useAwaitedUpload(useId(), upload.uploading);
  return (
    <FileUploader
      filetype="image"
      accept={["image/png", "image/jpeg", "image/svg+xml"]}
      value={value}
      upload={upload}
      onFileSelect={upload.start}
      onRemove={() => {
        // Cancels first, then reports the empty string, so a caller that only wants real images
        // has to ignore it, as the artwork adder does with `src && onAdd(src)`.
        upload.cancel();
        onChange("");
      }}
    />
  );
}

/**
 * Typed text is reported at each change, finished or not, so the parent's value can be half an
 * address. Until it passes `isWebAddress`, the error shows and the uploader gets an empty value
 * instead.
 */
export function DesignImageField({
  label,
  value,
  offerBrandLogo = false,
  onChange,
}: ControlProps<string> & { offerBrandLogo?: boolean }) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "fields" });
  // While the marker is set, a note replaces the uploader and the input, which would otherwise
  // show the marker as if it were an address. "Use other image" sets the empty string and brings
  // them back.
  const isBrandLogo = value === BRAND_LOGO;
  const button = (text: string, next: string) => (
    <Button variant="tertiary" size="xs" onClick={() => onChange(next)}>
      {text}
    </Button>
  );
  return (
    <FormControl
      label={label}
      hint={t(isBrandLogo ? "brandLogoHint" : "imageHint")}
      error={!!value && !isBrandLogo && !isWebAddress(value) && t("imageAddressError")}
      className="tw:col-span-full"
    >
      {isBrandLogo ? (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
          {t("usingBrandLogo")}
          {button(t("useOtherImage"), "")}
        </div>
      ) : (
        <div className="tw:flex tw:flex-col tw:gap-2">
          <ImageUploader value={isWebAddress(value) ? value : ""} onChange={onChange} />
          <Input
            aria-label={t("imageAddress")}
            placeholder="https://"
            value={value}
            onChange={({ target }) => onChange(target.value.trim())}
          />
          <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
            {offerBrandLogo && button(t("useBrandLogo"), BRAND_LOGO)}
            {value && button(t("removeImage"), "")}
          </div>
        </div>
      )}
    </FormControl>
  );
}
