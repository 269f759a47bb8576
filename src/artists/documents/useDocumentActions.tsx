/*
 * Downloads, archives, restores and deletes documents, and builds the menu that offers these by
 * permission, mode and state of the row. `show` keeps the words for each row under the document's
 * id, apart from the messages that `tells` turns on. Archiving a packed document and deleting both
 * wait for an answer from the same `question`, so the caller has to render `dialog` or nobody can
 * give it.
 */
import { fileAddress } from "@/kernel/api/file-address";
import { queryClient } from "@/kernel/cache/query-client";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { useTranslation } from "react-i18next";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ManagedDocument } from "../documents";
import { packsQuery } from "../packs/packs";
import { useDocuments } from "../useDocuments";
import { PermanentDeleteMessage } from "./PermanentDeleteMessage";
import { useRowFeedback } from "./useRowFeedback";

/**
 * A file opened in a new tab doesn't report when it has arrived, so the second word follows after
 * this fixed time, on the row and in the message alike.
 */
const DOWNLOADED_AFTER_MS = 2500;
/**
 * The shortest time that "archiving" stays on a row before "archived" replaces it, however fast
 * the request is.
 */
const ARCHIVED_AFTER_MS = 900;

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms));

/**
 * What can be done to a document in a list, with the words that its row shows for it. The list places `dialog`, and has
 * messages as well where it `tells`.
 */
export function useDocumentActions({ tells }: { tells?: boolean } = {}) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const format = useFormat();
  const { eventId, permissions, isLive } = useWorkspace();
  const { fileDocument, remove } = useDocuments();
  const { feedback, show } = useRowFeedback();
  const question = useConfirm();
  const mayArchive = permissions.canArchiveDocuments;

  function download({ id, downloadUrl }: ManagedDocument): void {
    const address = fileAddress(downloadUrl);
    if (address) window.open(address, "_blank", "noopener,noreferrer");
    show(id, "downloading", { kind: "downloaded", after: DOWNLOADED_AFTER_MS });
    if (!tells) return;
    notifySuccess(t("told.downloading"));
    void pause(DOWNLOADED_AFTER_MS).then(() => notifySuccess(t("told.downloaded")));
  }

  /** What is archived leaves the packs, also those that people have links to. */
  async function mayLeavePacks({ id, name }: ManagedDocument): Promise<boolean> {
    // Outside live mode, or if the packs can't be fetched, the list is empty and archiving goes on
    // without a question.
    const packs = isLive ? await queryClient.fetchQuery(packsQuery(eventId)).catch(() => []) : [];
    const having = packs.filter(({ items }) => items.some(({ documentId }) => documentId === id));
    if (!having.length) return true;
    return question.confirm({
      title: t("archiveTitle", { name }),
      message: t("archivePacked", { packs: format.and(having.map((pack) => pack.name)) }),
      confirmLabel: t("archive"),
    });
  }

  async function archive(document: ManagedDocument): Promise<void> {
    // Asked before any words are shown, so a "no" leaves the row as it was.
    if (!(await mayLeavePacks(document))) return;
    show(document.id, "archiving");
    try {
      // A request of 200 ms still takes 900 ms here, and one of 2 seconds takes 2. A failed
      // request rejects at once, without waiting for the pause.
      await Promise.all([fileDocument(document, { archived: true }), pause(ARCHIVED_AFTER_MS)]);
      show(document.id, "archived");
      if (tells && !isLive) notifySuccess(t("told.archived"));
    } catch {
      // The refusal is shown already.
      show(document.id);
    }
  }

  async function removeForGood(document: ManagedDocument): Promise<void> {
    const isSure = await question.confirm({
      title: t("deleteTitle"),
      message: <PermanentDeleteMessage name={document.name} />,
      confirmLabel: t("deletePermanently"),
      tone: "danger",
    });
    if (isSure) await remove(document).then(() => notifySuccess(t("deleted")));
  }

  // Outside live mode a document without an address can be downloaded too: no tab opens, but the
  // row and the messages go through the same steps.
  const canDownload = ({ downloadUrl }: ManagedDocument) => !isLive || !!fileAddress(downloadUrl);

  return {
    feedback,
    showFeedback: show,
    dialog: question.dialog,
    download,
    canDownload,
    archive,
    remove: removeForGood,
    // Entries that don't apply remain in the array as false, so whoever renders the menu has to
    // drop them. In live mode, an archived document with an address gives a user who may archive:
    // download, false, restore, false.
    menuOf: (document: ManagedDocument) => [
      canDownload(document) && {
        label: t("download"),
        disabled: feedback[document.id] === "downloading",
        onClick: () => download(document),
      },
      mayArchive && !document.archived && { label: t("archive"), onClick: () => void archive(document) },
      mayArchive &&
        document.archived && {
          label: t("restore"),
          // The empty second handler keeps a failed restore from becoming an unhandled rejection.
          // The first speaks only outside live mode, as for archiving.
          onClick: () =>
            void fileDocument(document, { archived: false }).then(
              () => tells && !isLive && notifySuccess(t("told.restored")),
              () => {},
            ),
        },
      !isLive &&
        permissions.canDeleteDocuments && {
          label: t("delete"),
          variant: "danger" as const,
          onClick: () => void removeForGood(document),
        },
    ],
  };
}
