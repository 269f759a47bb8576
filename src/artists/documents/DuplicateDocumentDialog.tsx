/*
 * Asks what to do with an upload that clashes with a stored document, showing both files side by
 * side. It decides nothing itself: each button reports a choice through onResolve, together with
 * whether it holds for the rest of the queue. The caller supplies the conflict and the number
 * still waiting, and moves on to the next one by changing those props.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import type { DuplicateChoice, DuplicateUpload } from "../useDocumentUploads";

interface DuplicateDocumentDialogProps {
  /** Closed without one. */
  conflict?: DuplicateUpload;
  /** Those that will be asked about after this one. */
  remainingCount?: number;
  /**
   * The second argument is true only for the two links under the files, keep all and replace all.
   * Skipping is offered for one file at a time.
   */
  onResolve: (choice: DuplicateChoice, appliesToAll: boolean) => void;
  /**
   * Closing reports no choice, so it is not the same as "skip".
   */
  onClose: () => void;
}

/**
 * With the default count of 0, both the badge in the title and the row of choices for all are left
 * out.
 */
export function DuplicateDocumentDialog({
  conflict,
  remainingCount: count = 0,
  onResolve,
  onClose,
}: DuplicateDocumentDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents.duplicate" });
  const format = useFormat();
  // Stands after the hooks, which must run in every render, so the dialog can stay mounted while
  // conflicts come and go.
  if (!conflict) return null;
  const { existing, upload } = conflict;
  // Builds a click handler and keeps the click event out of the answer: choose("replace") later
  // calls onResolve("replace", false), and choose("keep-both", true) calls onResolve("keep-both",
  // true).
  const choose =
    (choice: DuplicateChoice, appliesToAll = false) =>
    () =>
      onResolve(choice, appliesToAll);
  return (
    <BaseModal
      isOpen
      title={
        <>
          {t("title")} {count > 0 && <Badge className="tw:ml-1 tw:align-middle" text={t("more", { count })} />}
        </>
      }
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={choose("skip")}>
            {t("skip")}
          </Button>
          <Button variant="tertiary" onClick={choose("keep-both")}>
            {t("keepBoth")}
          </Button>
          <Button onClick={choose("replace")}>{t("replace")}</Button>
        </>
      }
    >
      <p className="tw:mt-0 tw:mb-4 tw:text-ink-soft">{t("body")}</p>
      <div className="tw:grid tw:gap-3 tw:sm:grid-cols-2">
        <FileCard title={t("existing")} name={existing.name} size={format.bytes(existing.size)}>
          {t("uploadedBy", { name: existing.uploadedBy, when: format.moment(existing.uploadedAt) })}
        </FileCard>
        <FileCard title={t("incoming")} name={upload.name} size={format.bytes(upload.file.size)} />
      </div>
      {count > 0 && (
        <div className="tw:mt-4 tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2 tw:text-sm tw:text-ink-soft">
          {t("remaining", { count })}
          <Button variant="ghost" size="sm" hug className="tw:underline" onClick={choose("keep-both", true)}>
            {t("keepAll")}
          </Button>
          <Button variant="ghost" size="sm" hug className="tw:underline" onClick={choose("replace", true)}>
            {t("replaceAll")}
          </Button>
        </div>
      )}
    </BaseModal>
  );
}

interface FileCardProps {
  title: string;
  name: string;
  size: string;
  /**
   * Only the stored file has this line, for who uploaded it and when; without it no empty line is
   * drawn.
   */
  children?: ReactNode;
}

const FileCard = ({ title, name, size, children }: FileCardProps) => (
  <section className="tw:rounded-control tw:border tw:border-line tw:bg-canvas tw:p-3">
    <h3 className="tw:mb-1 tw:text-sm tw:font-normal tw:text-ink-soft">{title}</h3>
    <div className="tw:font-medium tw:wrap-anywhere">{name}</div>
    <div className="tw:text-sm tw:text-ink-soft">{size}</div>
    {children && <div className="tw:text-sm tw:text-ink-soft">{children}</div>}
  </section>
);
