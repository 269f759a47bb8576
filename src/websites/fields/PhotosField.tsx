/*
 * Edits an ordered list of photos that lives in the form under the field's name. An upload and a
 * pick from the library both end in `add`, which appends a photo, while sorting and removing
 * replace the list and a caption is written on its own. The upload state is also passed to
 * `useAwaitedUpload` under the same name.
 */
import { useTranslation } from "react-i18next";
import { useAwaitedUpload } from "@/kernel/form/useAwaitedUpload";
import { Button } from "@/kit/actions/Button";
import { SortableList } from "@/kit/drag/SortableList";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { Field, type FieldProps } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { toPicture } from "../page/links";
import type { SitePhoto } from "../page/photos";
import { MediaChooser } from "./MediaChooser";
import { useMediaUpload } from "./useMediaUpload";

interface PhotosFieldProps extends FieldProps<SitePhoto[]> {
  brandId: string;
  siteId: string;
}

/** Pictures in an order, each with its caption. */
export function PhotosField({ brandId, siteId, ...frame }: PhotosFieldProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  const { addressOf, isUploading } = useMediaUpload(brandId, siteId);
  const form = useForm();
  useAwaitedUpload(frame.name, isUploading);
  return (
    <Field {...frame}>
      {({ value, set }) => {
        // The form may hold no value yet, which counts as an empty list.
        const photos = value ?? [];
        // Appends to what the form holds at that moment and not to `photos`. An upload may finish
        // long after it began, and adding to the list as it was rendered then would undo changes
        // made in the meantime. An uploaded file has no caption to bring, so it starts with an
        // empty one.
        const add = (url: string, caption = "") =>
          form.change<SitePhoto[]>(frame.name, (now) => [...(now ?? []), { url, caption, stored: undefined }]);
        // Rows are identified by their index, so the same picture can stand in the list twice.
        // Typing a caption sets just that one path, such as "photos.2.caption" for the third photo
        // of a field named "photos", and leaves the rest of the list alone. An upload that yields
        // no address adds nothing.
        return (
          <div className="tw:flex tw:flex-col tw:gap-2">
            <SortableList
              items={photos}
              getItemId={(_, index) => index}
              getItemLabel={({ caption, url }) => caption || url}
              onReorder={set}
              renderItem={({ url, caption }, { index, handle }) => (
                <div className="tw:flex tw:items-center tw:gap-1.5">
                  {handle}
                  <img
                    src={toPicture(url)}
                    alt=""
                    className="tw:size-11 tw:shrink-0 tw:rounded-tag tw:bg-sunken tw:object-cover"
                  />
                  <Input
                    size="sm"
                    value={caption}
                    aria-label={t("caption")}
                    placeholder={t("caption")}
                    onChange={({ target }) => form.set(`${frame.name}.${index}.caption`, target.value)}
                  />
                  <Button
                    variant="transparent"
                    size="icon"
                    aria-label={t("remove")}
                    startIcon={<Icon name="trash" size={16} />}
                    onClick={() => set(photos.toSpliced(index, 1))}
                  />
                </div>
              )}
            />
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              <PhotoPicker
                label={t("upload")}
                className="tw:h-8 tw:px-3 tw:text-sm"
                busy={isUploading}
                onFileSelect={(file) => void addressOf(file).then((address) => address && add(address))}
              />
              <MediaChooser brandId={brandId} siteId={siteId} onChoose={({ url, altText }) => add(url, altText)} />
            </div>
          </div>
        );
      }}
    </Field>
  );
}
