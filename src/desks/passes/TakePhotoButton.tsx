/*
 * Uploads a photo for a pass and builds the updated card from the short answer, without loading
 * the pass again. The caller gets that card first, then the desk's searches are refreshed.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { number, readAnswer, record, text } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { passSearches, type DeskPassCard } from "../transport/desk-transport";
import { useDeskTransport } from "../transport/useDeskTransport";

/**
 * The answer holds just what changed on the pass, so the rest of the card has to come from the one
 * at hand.
 */
const Photographed = record({ version: number, photoUrl: text });

interface TakePhotoButtonProps {
  eventId: string;
  card: DeskPassCard;
  onTaken: (card: DeskPassCard) => void;
}

/** For a pass whose photo is missing. Only whoever is signed in may add one. */
export function TakePhotoButton({ eventId, card, onTaken }: TakePhotoButtonProps) {
  const { t } = useTranslation("eventDesk", { keyPrefix: "blockers.photo_missing" });
  const transport = useDeskTransport(eventId);
  const save = useWrite({
    async write(photo: File, attempt) {
      // A file travels as form data, under the field name "file".
      const form = new FormData();
      form.append("file", photo);
      return readAnswer(Photographed, await apiClient.post(`event/${eventId}/passes/${card.id}/photo`, form, attempt));
    },
    onSuccess(now) {
      // The answer says nothing of blockers, so the settled one is removed here: of
      // "photo_missing" and "induction_missing" the second remains.
      const blockers = card.blockers.filter(({ code }) => code !== "photo_missing");
      // `now` comes after `card` so that the new version and photo address win. Keeping the old
      // version would make the next change look outdated.
      onTaken({ ...card, ...now, hasPhoto: true, blockers });
      void refresh({ path: passSearches(transport) });
    },
    success: t("done"),
    failure: (failure) => describeSectionFailure("eventDesk", failure),
  });
  return (
    <PhotoPicker
      label={t("action")}
      accept="image/jpeg,image/png,image/webp"
      capture="environment"
      busy={save.isPending}
      onFileSelect={save.start}
    />
  );
}
