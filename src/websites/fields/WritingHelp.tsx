/*
 * Wraps a form field with a button that opens a panel for writing its text. A request goes out
 * through one shared write, and its answer is held as a proposal beside the form, which stays
 * unchanged until the user takes it. Each further rewrite starts from the latest proposal, or from
 * the field's text if there is none. Taking puts the text into the form and closes the panel;
 * closing it in another way drops the proposal and the wish.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useReadyText } from "@/kernel/form/useReadyText";
import { htmlToText } from "@/kernel/format/text";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { isComposingKey } from "@/kit/browser/composing";
import { useField } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { PopoverPanel } from "@/kit/popups/PopoverPanel";
import { runWriteRequest, type WriteRequest } from "./write-request";

/**
 * Each is sent as the style of a rewrite and is also part of a translation key, so a new one needs
 * its label under "styles".
 */
const STYLES = ["shorter", "longer", "friendlier", "clearer"] as const;

interface WritingHelpProps {
  brandId: string;
  siteId: string;
  /** The form's field that the text goes into. */
  name: string;
  /** What a new text is asked for with. */
  request: () => WriteRequest;
  /**
   * The field holds HTML: it is read as plain text for rewriting, and a taken text is turned into
   * paragraphs.
   */
  isRichText?: boolean;
  /** The field itself. */
  children: ReactNode;
}

/**
 * The ampersand has to go first. Replaced last, it would also hit the ampersands that the other
 * two replacements bring in, and readers would see the escapes.
 */
const escapeHtml = (text: string) => text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll(">", "&gt;");
/**
 * Makes one paragraph of each line that is not blank: "One", an empty line and "Two" give two
 * paragraphs. The text is escaped, so that signs in it are not read as markup.
 */
const toHtml = (text: string): string =>
  text
    .split(/\n+/)
    .filter((line) => line.trim())
    .map((line) => `<p>${escapeHtml(line)}</p>`)
    .join("");

/** A field with Orin's help under it: she writes a text or rewrites the one that is there, and the user takes it or not. */
export function WritingHelp({ brandId, siteId, name, request, isRichText, children }: WritingHelpProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.writing" });
  const field = useField<string | null>(name);
  const { put, undo } = useReadyText<Record<string, string | null>>();
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [wish, setWish] = useState("");
  // Undefined means that there is no proposal. An empty answer is still one, which is why the
  // panel compares with undefined.
  const [written, setWritten] = useState<string>();
  // New texts and rewrites share this write, so one pending request disables the buttons for both.
  // The action of the pending input tells which button shows the progress.
  const write = useWrite({
    write: (asked: WriteRequest) => runWriteRequest(brandId, siteId, asked),
    onSuccess: setWritten,
    failure: t("failed"),
  });

  // For rich text this is the bare text, so a rewrite knows nothing of formatting or pictures.
  // Taking it replaces the whole HTML; adding it below keeps the old HTML in front.
  const present = isRichText ? htmlToText(field.value ?? "") : (field.value ?? "").trim();
  // What she has just written can be refined before it is taken.
  const text = written ?? present;
  // Sends the text on display together with either a style or the user's own wish.
  const rewrite = (how: { style?: string; instruction?: string }) => write.start({ action: "rewrite", text, ...how });

  function close() {
    setAnchor(null);
    setWritten(undefined);
    setWish("");
  }
  // Goes through put rather than the field's setter, as the same hook supplies the undo that is
  // shown under the field.
  function take(value: string) {
    put({ [name]: value });
    close();
  }

  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
      {children}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <Button
          variant="transparent"
          size="fit-compact"
          aria-haspopup="dialog"
          aria-expanded={!!anchor}
          onClick={({ currentTarget }) => (anchor ? close() : setAnchor(currentTarget))}
          startIcon={<Icon name="intelligence" size={14} />}
        >
          {t("open")}
        </Button>
        {undo}
      </div>
      <PopoverPanel open={!!anchor} onClose={close} anchor={anchor} placement="bottom-start" ariaLabel={t("open")}>
        <div className="tw:flex tw:flex-col tw:gap-3">
          {written !== undefined && (
            <output className="tw:max-h-48 tw:overflow-y-auto tw:rounded-control tw:bg-accent-soft tw:p-3 tw:whitespace-pre-line">
              {written}
            </output>
          )}
          {written !== undefined && (
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              <Button size="sm" onClick={() => take(isRichText ? toHtml(written) : written)}>
                {t("take")}
              </Button>
              {isRichText && present && (
                <Button variant="tertiary" size="sm" onClick={() => take(`${field.value}${toHtml(written)}`)}>
                  {t("addBelow")}
                </Button>
              )}
              <Button variant="tertiary" size="sm" onClick={() => setWritten(undefined)}>
                {t("drop")}
              </Button>
            </div>
          )}
          <Button
            variant="tertiary"
            size="sm"
            fitContent
            isLoading={write.pendingInput && write.pendingInput.action !== "rewrite"}
            disabled={write.isPending}
            onClick={() => write.start(request())}
          >
            {t(text ? "writeAnew" : "write")}
          </Button>
          {text && (
            <>
              <div className="tw:flex tw:flex-wrap tw:gap-2">
                {STYLES.map((style) => (
                  <Button
                    key={style}
                    variant="tertiary"
                    size="xs"
                    disabled={write.isPending}
                    onClick={() => rewrite({ style })}
                  >
                    {t(`styles.${style}`)}
                  </Button>
                ))}
              </div>
              <div className="tw:flex tw:gap-2">
                <Input
                  size="sm"
                  value={wish}
                  aria-label={t("wish")}
                  placeholder={t("wish")}
                  onChange={({ target }) => setWish(target.value)}
                  onKeyDown={(event) => {
                    // An Enter that only confirms a composed character, as when typing Japanese,
                    // must not send the wish.
                    if (event.key === "Enter" && !isComposingKey(event) && wish.trim())
                      rewrite({ instruction: wish.trim() });
                  }}
                />
                <Button
                  variant="tertiary"
                  size="sm"
                  isLoading={write.isPending}
                  disabled={!wish.trim()}
                  onClick={() => rewrite({ instruction: wish.trim() })}
                >
                  {t("rewrite")}
                </Button>
              </div>
            </>
          )}
        </div>
      </PopoverPanel>
    </div>
  );
}
