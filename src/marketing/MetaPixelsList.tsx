/*
 * Lists pixels and turns each addition, edit, removal and import into a whole new list to store.
 * The form and the import dialog share one save, while removal has its own with a confirmation;
 * both pass through the inner `write`, which reconciles the list with what is stored by now. The
 * `pixels` prop is the base for the rows, the duplicate checks and that comparison.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { MetaPixel } from "@/kernel/brands/brand";
import type { RefreshTarget } from "@/kernel/cache/refresh";
import { withEdits } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { AccessTokenField } from "./pixels/AccessTokenField";
import { useMetaSignIn } from "./pixels/meta-graph";
import { toSent, type SentMetaPixel } from "./pixels/meta-pixels";
import { MetaPixelImportDialog } from "./pixels/MetaPixelImportDialog";

/**
 * Only `write` is required. Without `read`, the pixels shown here also stand for the current list.
 */
interface MetaPixelsListProps {
  pixels?: MetaPixel[];
  /** What an event has from its brand, and so can't add again. */
  brandPixels?: MetaPixel[];
  /** The list as it is by now, where the save itself doesn't find out what others have changed. */
  read?: () => Promise<MetaPixel[] | undefined>;
  /** Stores the whole list. */
  write: (pixels: SentMetaPixel[]) => Promise<unknown>;
  refreshes?: RefreshTarget;
  /** The toast after a change, in other words than the usual. */
  savedText?: string;
  /** Offers a pixel's base code for the custom code fields. */
  onCopyCode?: (code: string) => void;
}

/** The Meta pixels of a brand or an event, imported from Meta or typed in. Each change is saved at once. */
export function MetaPixelsList(props: MetaPixelsListProps) {
  const { pixels = [], brandPixels = [], read, refreshes, savedText, onCopyCode } = props;
  const { t } = useTranslation("events");
  // Undefined keeps the form closed, an empty object opens it for a new pixel, and a pixel opens
  // it for editing.
  const [editing, setEditing] = useState<Partial<MetaPixel>>();
  const [isImporting, setImporting] = useState(false);
  // Kept here rather than in the import dialog, so a sign-in survives closing the dialog and the
  // next import can reuse it.
  const signIn = useMetaSignIn("ads_management,business_management");

  // Replaces by id and puts the changed pixel last: editing A in [A, B] gives [B, edited A]. A new
  // pixel has no id, so no saved one is dropped.
  const listWith = (pixel: SentMetaPixel) => [...pixels.filter(({ id }) => id !== pixel.id).map(toSent), pixel];
  // Hands `withEdits` three lists: the one there now, the one this page started from, and the
  // wanted one. All have the sent shape, so they can be compared, and each is wrapped in an object
  // because it is merged as a form value. Without `read`, the first two are equal.
  async function write(list: SentMetaPixel[]) {
    const now = read ? await read() : pixels;
    const [theirs, before] = [now ?? [], pixels].map((all) => ({ list: all.map(toSent) }));
    return props.write(withEdits(theirs!, before!, { list }).list);
  }
  const save = useWrite({ write, refreshes, success: savedText ?? t("ticketAdvancedOptions.metaPixelSaved") });
  const remove = useWrite({
    // A removed pixel is not left out of the list; it stays in it, flagged with `_delete`.
    write: (pixel: MetaPixel) => write(listWith({ ...toSent(pixel), _delete: true })),
    refreshes,
    success: t("networkPixels.deleteSuccess"),
    confirm: {
      title: t("ticketAdvancedOptions.removeMetaPixelTitle"),
      message: t("networkPixels.removeConfirmBody"),
      confirmLabel: t("networkPixels.removeConfirm"),
      tone: "danger",
    },
  });

  // Gives the first message that applies, or false when the id is fine. An empty text fails the
  // digits test too. The pixel being edited is passed over, so saving it with its id unchanged is
  // no duplicate; a new one has no id and is compared with all.
  const checkId = (typed: string) =>
    (!/^\d+$/.test(typed) && t("ticketAdvancedOptions.invalidPixelId")) ||
    (brandPixels.some(({ pixelId }) => pixelId === typed) && t("networkPixels.alreadySetUpForBrand")) ||
    (pixels.some(({ id, pixelId }) => pixelId === typed && id !== editing?.id) && t("networkPixels.alreadyImported"));

  function startImport() {
    setImporting(true);
    if (!signIn.data) signIn.mutate();
  }
  // Closes the import dialog before passing the code on.
  function copyCode(code: string) {
    setImporting(false);
    onCopyCode?.(code);
  }

  // The form opens with an empty access token even for a saved pixel; `hasAccessToken` only tells
  // the field that one exists.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {pixels.length > 0 && (
        <RecordList isFramed aria-label={t("eventSettings.metaPixels")}>
          {pixels.map((pixel) => (
            <RecordRow
              key={pixel.id}
              title={pixel.pixelId}
              notes={t(`ticketAdvancedOptions.${pixel.hasAccessToken ? "withAccessToken" : "noAccessToken"}`)}
              rowMenu={[
                { label: t("common:edit"), onClick: () => setEditing(pixel) },
                { label: t("networkPixels.removeConfirm"), variant: "danger", onClick: () => remove.start(pixel) },
              ]}
            />
          ))}
        </RecordList>
      )}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button variant="tertiary" fitContent startIcon={<Icon name="download" />} onClick={startImport}>
          {t("ticketAdvancedOptions.importMetaPixel")}
        </Button>
        <Button variant="tertiary" fitContent startIcon={<Icon name="plus" />} onClick={() => setEditing({})}>
          {t("ticketAdvancedOptions.addMetaPixel")}
        </Button>
      </div>
      {isImporting && (
        <MetaPixelImportDialog
          {...{ pixels, brandPixels, signIn }}
          onCopyCode={onCopyCode && copyCode}
          onSave={save}
          onClose={() => setImporting(false)}
        />
      )}
      {editing && (
        <FormDialog
          title={t(editing.id ? "ticketAdvancedOptions.editMetaPixel" : "ticketAdvancedOptions.addMetaPixel")}
          initialValues={{ id: editing.id, pixelId: editing.pixelId ?? "", accessToken: "" }}
          draftName={false}
          onSubmit={(draft) => {
            // A new one may be there already, after a save whose answer was lost.
            const saved = pixels.find(({ pixelId }) => pixelId === draft.pixelId);
            // An edit keeps its own id. A new draft takes the id of a saved pixel with the same
            // `pixelId`: typing 123 when record 4 already has it sends id 4, so `listWith`
            // replaces that record instead of adding a twin.
            return save(listWith(toSent({ ...draft, id: draft.id ?? saved?.id })));
          }}
          onClose={() => setEditing(undefined)}
        >
          <TextField
            name="pixelId"
            label={t("ticketAdvancedOptions.columnPixelId")}
            inputMode="numeric"
            clean={(typed) => typed.trim()}
            check={checkId}
            required
            isFirst
          />
          <AccessTokenField name="accessToken" isSaved={editing.hasAccessToken} />
        </FormDialog>
      )}
      {remove.dialog}
    </div>
  );
}
