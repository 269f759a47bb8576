/*
 * Binds a rich-text editor to a form field, with its toolbar, address lines, image uploads and
 * character count. Typing goes out through `onChange` as HTML, and a changed `value` comes back in
 * through an effect that leaves the editor alone if it already holds that text. The toolbar opens
 * an address line or the hidden file input, whose results are inserted into the same editor.
 * Uploads and media answers arrive later, so they first check that the editor still exists.
 */
import "./rich-text.css";
import { EditorContent, useEditor, type Editor } from "@tiptap/react";
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { isInvalid, useFieldAria } from "../form/form-field-context";
import { formatError } from "../values/format-error";
import type { RichTextEditorProps } from "./RichTextEditor";
import { showToast } from "../popups/toast";
import { validators } from "../form/validators";
import { AddressBar } from "./AddressBar";
import { editorExtensions } from "./extensions";
import { cleanPastedHtml } from "./pasted-html";
import { Toolbar } from "./Toolbar";

/**
 * An editor without text still yields the HTML of an empty paragraph. Giving "" instead makes it
 * equal to a missing value.
 */
const htmlOf = (editor: Editor): string => (editor.isEmpty ? "" : editor.getHTML());
/**
 * A paragraph break counts as one character: "ab" and "cd" in two paragraphs make 5.
 */
const lengthOf = (editor: Editor): number => editor.getText({ blockSeparator: "\n" }).length;

/** The text of the label that names an id; a label doesn't reach an editable area by itself. */
const labelFor = (id?: string) => document.querySelector(`label[for=${JSON.stringify(id ?? "")}]`)?.textContent;

export function EditorBody({
  id,
  value,
  onChange,
  onBlur,
  placeholder = "",
  readOnly = false,
  error,
  disableEmbeds = false,
  disablePlugin = false,
  smsField = false,
  charLimit,
  customCounter,
  statusBar,
  uploadImage,
  resolveMedia,
  "aria-label": ariaLabel,
  ref,
}: RichTextEditorProps) {
  const { t } = useTranslation();
  const aria = useFieldAria({ error });
  const fileInput = useRef<HTMLInputElement>(null);
  const [asking, setAsking] = useState<"link" | "media">();
  const [uploads, setUploads] = useState(0);
  const [length, setLength] = useState(0);
  // Built once for the life of the component, so a later `placeholder` doesn't reach the editor.
  const [extensions] = useState(() => editorExtensions(placeholder));
  // Being undefined is what switches images off: the toolbar gets no handler and `insertImages`
  // declines. `resolve` does the same for media.
  const upload = smsField || disablePlugin ? undefined : uploadImage;
  const resolve = smsField || disablePlugin || disableEmbeds ? undefined : resolveMedia;

  const editor: Editor = useEditor({
    extensions,
    content: value ?? "",
    editable: !readOnly,
    editorProps: {
      attributes: {
        id: id ?? "",
        class: "rich-text tw:flex-1 tw:px-3 tw:py-2 tw:outline-none tw:pointer-coarse:text-lg",
        role: "textbox",
        "aria-multiline": "true",
        "aria-label": ariaLabel ?? labelFor(id) ?? placeholder,
        "aria-readonly": String(readOnly),
        "aria-invalid": String(isInvalid(aria["aria-invalid"])),
        "aria-describedby": aria["aria-describedby"] ?? "",
      },
      transformPastedHTML: cleanPastedHtml,
      // Text from a word processor comes with a picture of itself, which is not what is meant.
      handlePaste: (_, { clipboardData }) =>
        !clipboardData?.getData("text/plain") && insertImages(clipboardData?.files),
      // True tells the editor that the drop is dealt with; false leaves it to the editor's own
      // handling.
      handleDrop: (_, { dataTransfer }) => insertImages(dataTransfer?.files),
    },
    onUpdate: () => onChange?.(htmlOf(editor)),
    onBlur: () => onBlur?.(),
  });

  function insertImages(files?: FileList | null): boolean {
    const images = [...(files ?? [])].filter((file) => file.type.startsWith("image/"));
    if (!upload) return false;
    for (const file of images) {
      // A count and not a flag, since several files upload at once: after the first of three is
      // done, 2 remain and the notice stays.
      setUploads((count) => count + 1);
      upload(file)
        .then((src) => !editor.isDestroyed && editor.commands.setImage({ src }))
        .catch((failure: unknown) => showToast(formatError(failure, t("imageUploadFailed")), "error"))
        .finally(() => setUploads((count) => count - 1));
    }
    return images.length > 0;
  }

  useEffect(() => {
    // The second argument keeps this from being reported as an update, which would call `onChange`
    // though no text has changed.
    if (!editor.isDestroyed) editor.setEditable(!readOnly, false);
  }, [editor, readOnly]);

  const lastValue = useRef(value);
  useEffect(() => {
    const isNew = value !== lastValue.current;
    lastValue.current = value;
    // What the user types comes back as `value` after `onChange`. Setting it again would disturb
    // the cursor, so content goes in only when the value is new and differs from what the editor
    // holds.
    if (!isNew || editor.isDestroyed || (value ?? "") === htmlOf(editor)) return;
    // Undo must not bring back another record's or language's text.
    editor
      .chain()
      .setMeta("addToHistory", false)
      .setContent(value ?? "", { emitUpdate: false })
      .run();
  }, [editor, value]);

  // Reads the latest `customCounter` without the listeners having to be attached again at each
  // render.
  const count = useEffectEvent(() => {
    setLength(lengthOf(editor));
    customCounter?.(lengthOf(editor));
  });
  useEffect(() => {
    // Moving the cursor is a transaction too, hence the check. The `update` event wouldn't do,
    // because the effect above sets new content without emitting it.
    const recount = ({ transaction }: { transaction: { docChanged: boolean } }) => transaction.docChanged && count();
    const countFirst = () => count();
    editor.on("transaction", recount).on("create", countFirst);
    return () => void editor.off("transaction", recount).off("create", countFirst);
  }, [editor]);

  useImperativeHandle(ref, () => ({
    setContent: (html) => void editor.commands.setContent(html),
    insertContent: (html) => void editor.chain().focus().insertContent(html).run(),
  }));

  function applyLink(address: string): string | undefined {
    // Mail and phone addresses, and text that begins with a brace, are kept as typed, even where
    // the web address check refuses them.
    const isOtherKind = /^(mailto:|tel:|\{)/i.test(address);
    const refusal = validators.compose(
      validators.required(),
      validators.webAddress({ isSchemeOptional: true }),
    )(address);
    if (refusal && !isOtherKind) return refusal;
    const href = isOtherKind || /^https?:/i.test(address) ? address : `https://${address}`;
    // With a selection, or the cursor in a link, the existing text is linked. Otherwise the
    // address itself is inserted as the text, as it was typed.
    const hasText = !editor.state.selection.empty || editor.isActive("link");
    if (hasText) editor.chain().extendMarkRange("link").setLink({ href }).run();
    else editor.commands.insertContent({ type: "text", text: address, marks: [{ type: "link", attrs: { href } }] });
  }

  async function applyMedia(address: string): Promise<string | undefined> {
    const html = await resolve?.(address);
    // Covers both a missing resolver and an answer without HTML; the message keeps the address
    // line open.
    if (!html) return t("richText.mediaFailed");
    if (!editor.isDestroyed) editor.commands.insertContent(html);
  }

  function stopAsking(): void {
    setAsking(undefined);
    // The address input disappears with its line, so the focus is handed back to the text.
    if (!editor.isDestroyed) editor.view.focus();
  }

  function removeLink(): void {
    // Widens the selection to the whole link first, so a cursor anywhere in it is enough.
    editor.chain().extendMarkRange("link").unsetLink().run();
    stopAsking();
  }

  // A custom counter gets the length through `count` and replaces this display.
  const showsLength = charLimit !== undefined && !customCounter;
  return (
    <>
      {!readOnly && (
        <Toolbar
          editor={editor}
          isPlain={smsField}
          onLink={() => setAsking("link")}
          onImage={upload && (() => fileInput.current?.click())}
          onMedia={resolve && (() => setAsking("media"))}
        />
      )}
      {asking === "link" && (
        <AddressBar
          label={t("richText.linkAddress")}
          initial={editor.getAttributes("link").href}
          onApply={applyLink}
          onRemove={editor.isActive("link") ? removeLink : undefined}
          onClose={stopAsking}
        />
      )}
      {asking === "media" && (
        <AddressBar label={t("richText.mediaAddress")} onApply={applyMedia} onClose={stopAsking} />
      )}
      <EditorContent editor={editor} className="tw:flex tw:min-h-0 tw:flex-1 tw:flex-col tw:overflow-y-auto" />
      {(uploads > 0 || showsLength || statusBar) && (
        <div className="tw:flex tw:shrink-0 tw:items-center tw:justify-end tw:gap-3 tw:border-t tw:border-line tw:px-3 tw:py-1 tw:text-xs tw:text-ink-faint">
          {uploads > 0 && <output className="tw:mr-auto">{t("uploading")}</output>}
          {statusBar}
          {showsLength && (
            <span className={cn("tw:tabular-nums", length > charLimit && "tw:font-medium tw:text-danger")}>
              {length} / {charLimit}
            </span>
          )}
        </div>
      )}
      <input
        ref={fileInput}
        hidden
        type="file"
        accept="image/*"
        onChange={(event) => {
          insertImages(event.target.files);
          // Browsers send no change event when the same file is chosen again, unless the input is
          // emptied. It comes after `insertImages`, which has copied the list by then.
          event.target.value = "";
        }}
      />
    </>
  );
}
