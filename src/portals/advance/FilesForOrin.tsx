/*
 * Lets the act's team hand over papers and shows which of them have been read. A chosen file goes
 * through take, which either sets a problem for the uploader to show or starts the upload. While a
 * file is still being read, the page is asked for again at intervals, since the change of status
 * happens elsewhere.
 */
import { useEffect, useState } from "react";
import { fileRefusal, PAPERWORK_TYPES } from "@/artists/chosen-file";
import { useAdvancePlanLabels } from "@/artists/useAdvancePlanLabels";
import { FileUploader } from "@/kit/files/FileUploader";
import { Card } from "@/kit/layout/Card";
import { lookAgain } from "../useLinkAction";
import { advanceLinkQuery, type PortalPartProps } from "./advance-link";
import { useFileForOrin } from "./useAdvancePortalActions";

/** Papers that Orin reads for answers to the event team's questions. */
export function FilesForOrin({ token, page }: PortalPartProps) {
  const { t, formatInstant } = useAdvancePlanLabels();
  const give = useFileForOrin(token);
  const [problem, setProblem] = useState<string>();
  const { filesForOrin: files, advance, organiser } = page;
  const isReading = files.some(({ status }) => status === "reading");
  // Looks again every 10 seconds while at least one file has the status "reading". The effect
  // depends on the flag and not on the files, so a new page with another file still in reading
  // doesn't restart the timer. The cleanup stops it once all are read, the token changes or the
  // card goes.
  useEffect(() => {
    if (!isReading) return;
    const timer = setInterval(() => void lookAgain(advanceLinkQuery(token)), 10_000);
    return () => clearInterval(timer);
  }, [isReading, token]);
  // After a sign-off the card stays for files already given, without the uploader. With none there
  // would be nothing to show.
  if (advance.signedOff && !files.length) return null;

  // Shared, so that the uploader and take word a wrong type alike.
  const wrongType = (name: string) => t("sources.wrongType", { name });
  // Each choice sets the problem anew, so an accepted file clears the message of the one before. A
  // refusal other than "file_too_big" is told as a wrong type, and a refused file is never sent.
  function take(file: File) {
    const refusal = fileRefusal(file);
    setProblem(refusal === "file_too_big" ? t("sources.tooBig", { name: file.name }) : refusal && wrongType(file.name));
    if (!refusal) give.start(file);
  }
  return (
    <Card
      title={t("portal.files.title")}
      subtitle={t("portal.files.intro", { organiser: organiser?.name })}
      data-walkthrough="em-advance-plan-portal-files"
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {files.length > 0 && (
        <ul className="tw:flex tw:flex-col tw:gap-3">
          {files.map(({ id, filename, status, createdAt }) => (
            <li key={id}>
              <p className="tw:truncate tw:font-medium">{filename}</p>
              <p className="tw:text-sm tw:text-ink-soft">
                {[t(status === "reading" ? "portal.files.reading" : "portal.files.read"), formatInstant(createdAt)]
                  .filter(Boolean)
                  .join(" · ")}
              </p>
            </li>
          ))}
        </ul>
      )}
      {!advance.signedOff && (
        <FileUploader
          title={t("portal.files.add")}
          subLabel={t("portal.files.hint")}
          accept={PAPERWORK_TYPES}
          wrongType={wrongType}
          placeholderIcon="plus"
          placeholderIconSize={20}
          busy={give.isPending}
          error={problem}
          onFileSelect={take}
        />
      )}
    </Card>
  );
}
