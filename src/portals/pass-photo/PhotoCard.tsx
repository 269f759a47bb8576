/*
 * Lets somebody send a photo for a pass and tells how it went. A chosen file goes through add to
 * the upload, whose answer sets the quality and whose failure sets the problem; each has its own
 * notice. After a failure the link is read again before the error is passed on, so that a link
 * that has ended meanwhile can show as such.
 */
import { useState } from "react";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { FileUploader } from "@/kit/files/FileUploader";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { passesApi, type PassPhotoPage } from "@/people/passes-api";
import { usePassesLabels } from "@/people/usePassesLabels";
import { PublicHeader } from "../PublicFrame";
import { lookAgain } from "../useLinkAction";

/**
 * Ends of translation keys under "photoPage.", in the order they are shown.
 */
const TIPS = ["tipFace", "tipLight", "tipAlone"];

export function PhotoCard({ token, page }: { token: string; page: PassPhotoPage }) {
  const { t, dateTimeLabel, errorMessage } = usePassesLabels();
  // Stays undefined until an upload succeeds. From then on it also switches the uploader's title
  // to "replace", even if the page was loaded with hasPhoto false.
  const [quality, setQuality] = useState<string>();
  const [problem, setProblem] = useState<string>();
  const upload = useWrite({
    async write(photo: File, attempt) {
      try {
        return await passesApi.upload(token, photo, attempt);
      } catch (failure) {
        // The link may have ended.
        await lookAgain(passesApi.view(token));
        // Thrown on after the second look, or useWrite would take the upload for a success and add
        // would read a quality that isn't there.
        throw failure;
      }
    },
    failure: errorMessage,
  });

  // Clears the last problem first, so an old error doesn't stand beside a new attempt. The quality
  // is left as it is: it tells of the last photo that arrived, and a failed attempt doesn't change
  // that.
  function add(photo: File): void {
    setProblem(undefined);
    upload(photo).then(
      ({ photoQuality }) => setQuality(photoQuality),
      (failure: unknown) => setProblem(claimFailure(failure)),
    );
  }

  return (
    <SurfaceCard as="section" className="tw:flex tw:flex-col tw:gap-5">
      <PublicHeader organiser={null} title={t("photoPage.title", { name: page.firstName })}>
        <p>{t("photoPage.intro", { event: page.eventName })}</p>
      </PublicHeader>
      <ul className="tw:flex tw:list-disc tw:flex-col tw:gap-1 tw:pl-5">
        {TIPS.map((tip) => (
          <li key={tip}>{t(`photoPage.${tip}`)}</li>
        ))}
      </ul>
      <FileUploader
        accept="image/jpeg,image/png,image/webp"
        filetype="image"
        title={t(page.hasPhoto || quality ? "photo.replace" : "photo.upload")}
        subLabel={t("photo.help")}
        busy={upload.isPending}
        onFileSelect={add}
      />
      <output className="tw:empty:hidden">
        {quality === "good" && <Callout iconName="tick-circle">{t("photoPage.thanks")}</Callout>}
        {quality === "low" && <Callout iconName="warning">{t("photoPage.lowQuality")}</Callout>}
      </output>
      {problem && (
        <Callout iconName="warning" role="alert">
          {problem}
        </Callout>
      )}
      <div className="tw:text-sm tw:text-ink-soft">
        {page.expiresAt && <p>{t("photoPage.expires", { date: dateTimeLabel(page.expiresAt) })}</p>}
        <p>{t("photoPage.privacy")}</p>
      </div>
    </SurfaceCard>
  );
}
