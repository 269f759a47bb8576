/*
 * Lists an act's passport copies and lets those with the permission add more. Passports are
 * ordinary documents of the act, told apart by isPassport, so a file that it would not recognise
 * is renamed before it is uploaded.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistBooking } from "../artists";
import { isPassport } from "../document-kinds";
import { useArtistDocuments } from "../documents/useArtistDocuments";
import { FilesButton } from "../FilesButton";

/** Copies of the passports of an act, among its documents for the journey. */
export function ArtistPassports({ artist }: { artist: ArtistBooking }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.passports" });
  const { permissions } = useWorkspace();
  // The hook's dialogs have to be rendered below, or they would not appear.
  const { documents, dialogs, view, addFiles } = useArtistDocuments(artist);
  // Archived copies are left out. While the documents are loading the list is empty, and the text
  // for no passports shows.
  const passports = documents.data?.filter((document) => !document.archived && isPassport(document)) ?? [];
  // A photo from a phone would not be known as a passport by its own name.
  const asPassport = (file: File) =>
    isPassport(file) ? file : new File([file], `Passport ${file.name}`, { type: file.type });
  // If isPassport does not accept "IMG_1.jpg", the file is uploaded as "Passport IMG_1.jpg" with
  // the same content and type; one it accepts goes up unchanged.
  return (
    <Card
      title={t("title")}
      rightAction={
        permissions.canUploadDocuments && (
          <FilesButton
            size="sm"
            variant="tertiary"
            onFiles={(files) => addFiles(files.map(asPassport), "travelAndAccommodation")}
          >
            {t("add")}
          </FilesButton>
        )
      }
    >
      {dialogs}
      {passports.length ? (
        <ul className="tw:flex tw:flex-col">
          {passports.map((document) => (
            <li key={document.id}>
              <Button variant="ghost" size="sm" onClick={() => view(document)}>
                {document.name}
              </Button>
            </li>
          ))}
        </ul>
      ) : (
        <p className="tw:text-ink-soft">{t("none")}</p>
      )}
    </Card>
  );
}
