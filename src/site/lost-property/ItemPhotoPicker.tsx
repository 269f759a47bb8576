/*
 * Puts a check of type and size between the shared photo picker and `onPick`, so a refused file
 * ends in an error notice and the caller never receives it.
 */
import { notifyError } from "@/kernel/store/notices";
import { acceptsFile } from "@/kit/files/accepts-file";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { useLostPropertyLabels } from "./useLostPropertyLabels";

const TYPES = [".jpg", ".jpeg", ".png", ".webp"];
/**
 * The limit itself is already too much: 9,999,999 bytes pass, 10,000,000 do not.
 */
const MOST_BYTES = 10_000_000;

interface ItemPhotoPickerProps {
  hasPhoto: boolean;
  busy?: boolean;
  onPick: (photo: File) => void;
}

/** Takes a photo of something that was handed in, if it can be sent. */
export function ItemPhotoPicker({ hasPhoto, busy, onPick }: ItemPhotoPickerProps) {
  const { t } = useLostPropertyLabels();
  return (
    <PhotoPicker
      className="tw:w-fit"
      label={t(hasPhoto ? "lostProperty.form.otherPhoto" : "lostProperty.form.photo")}
      accept={TYPES}
      capture="environment"
      busy={busy}
      onFileSelect={(photo) => {
        // The type is checked first, so a file that fails on both counts gives one notice.
        if (!acceptsFile(photo, TYPES)) notifyError(t("errors.codes.photo_type"));
        else if (photo.size >= MOST_BYTES) notifyError(t("errors.codes.photo_too_large"));
        else onPick(photo);
      }}
    />
  );
}
