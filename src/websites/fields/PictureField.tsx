/*
 * Edits one picture address that the form holds as a string under the field's name. An upload,
 * typed text and the remove button change it through the setter that the field hands out, while a
 * choice from the library writes through the form itself, because it may fill a second field as
 * well. Whatever the way in, the value is judged by toPicture, which decides both whether a
 * preview appears and whether the check complains.
 */
import { useTranslation } from "react-i18next";
import { useAwaitedUpload } from "@/kernel/form/useAwaitedUpload";
import { Button } from "@/kit/actions/Button";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { Field, type FieldProps } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { toPicture } from "../page/links";
import { MediaChooser } from "./MediaChooser";
import { useMediaUpload } from "./useMediaUpload";

interface PictureFieldProps extends FieldProps<string> {
  brandId: string;
  siteId: string;
  /** The form's field that takes over the description of a picture from the library. */
  descriptionName?: string;
}

/** A picture of the site: uploaded, from its media library, or at any address. */
export function PictureField({ brandId, siteId, descriptionName, ...frame }: PictureFieldProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  // After a failed upload addressOf gives undefined, having told the user, so the upload handler
  // sets nothing and the former picture stays.
  const { addressOf, isUploading } = useMediaUpload(brandId, siteId);
  const form = useForm();
  // Ties the running upload to this field's name, as the address reaches the form only once the
  // upload is through.
  useAwaitedUpload(frame.name, isUploading);
  return (
    <Field {...frame} check={(text) => !toPicture(text) && t("notAPicture")}>
      {({ id, value, set, leave }) => (
        <div className="tw:flex tw:flex-col tw:gap-2">
          {toPicture(value) && (
            <div className="tw:relative">
              <img
                src={toPicture(value)}
                alt=""
                className="tw:max-h-40 tw:w-full tw:rounded-control tw:bg-sunken tw:object-contain"
              />
              <Button
                variant="tertiary"
                size="icon-compact"
                aria-label={t("remove")}
                className="tw:absolute tw:top-1.5 tw:right-1.5"
                startIcon={<Icon name="cross" size={14} />}
                onClick={() => set("")}
              />
            </div>
          )}
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <PhotoPicker
              label={t("upload")}
              className="tw:h-8 tw:px-3 tw:text-sm"
              busy={isUploading}
              onFileSelect={(file) => void addressOf(file).then((address) => address && set(address))}
            />
            <MediaChooser
              brandId={brandId}
              siteId={siteId}
              onChoose={({ url, altText }) => {
                form.set(frame.name, url);
                // Replaces whatever description was there, even with an empty one. Uploads and
                // typed addresses leave that field alone.
                if (descriptionName) form.set(descriptionName, altText);
              }}
            />
          </div>
          <Input
            id={id}
            name={frame.name}
            value={value ?? ""}
            placeholder={t("urlPlaceholder")}
            autoComplete="off"
            onChange={({ target }) => set(target.value)}
            onBlur={leave}
          />
        </div>
      )}
    </Field>
  );
}
