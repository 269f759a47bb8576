import { Suspense, useContext, type CSSProperties, type ReactNode, type Ref } from "react";
import { lazyPart } from "../lazy-part";
import { cn } from "../cn";
import { fieldFrame } from "../inputs/field-frame";
import { isInvalid, useFieldAria } from "../form/form-field-context";
import { ReadOnlyContext } from "../layout/ReadOnlySection";

const EditorBody = lazyPart(async () => (await import("./EditorBody")).EditorBody);

/** There once the editor has loaded. */
export interface RichTextHandle {
  setContent: (html: string) => void;
  /** Inserts at the caret. */
  insertContent: (html: string) => void;
}

export interface RichTextEditorProps {
  id?: string;
  name?: string;
  value?: string | null;
  /** Receives the HTML, and "" when nothing is left. */
  onChange?: (html: string) => void;
  onBlur?: () => void;
  placeholder?: string;
  height?: number;
  readOnly?: boolean;
  error?: ReactNode;
  /** Offers no players. */
  disableEmbeds?: boolean;
  /** Offers neither pictures nor players. */
  disablePlugin?: boolean;
  /** A text message: offers no formatting. */
  smsField?: boolean;
  /** The count of characters is shown against it, unless `customCounter` takes the count. */
  charLimit?: number;
  customCounter?: (count: number) => void;
  statusBar?: ReactNode;
  /** Stores a picture and gives its address; the kernel's `RichTextArea` brings this and `resolveMedia`. */
  uploadImage?: (file: File) => Promise<string>;
  /** The HTML of the player for an address, or "". */
  resolveMedia?: (address: string) => Promise<string>;
  editorStyle?: CSSProperties;
  className?: string;
  "aria-label"?: string;
  ref?: Ref<RichTextHandle>;
}

export function RichTextEditor({ height = 240, editorStyle, className, ...rest }: RichTextEditorProps) {
  const invalid = isInvalid(useFieldAria(rest)["aria-invalid"]);
  const readOnly = useContext(ReadOnlyContext) || rest.readOnly;
  return (
    <div
      data-field-name={rest.name}
      style={{ height, ...editorStyle }}
      className={cn(
        fieldFrame({ invalid }),
        "tw:min-h-28 tw:resize-y tw:flex-col tw:items-stretch tw:gap-0 tw:overflow-hidden tw:px-0",
        readOnly && "tw:bg-canvas",
        className,
      )}
    >
      <Suspense fallback={!readOnly && <div className="tw:h-[37px] tw:border-b tw:border-line tw:bg-canvas" />}>
        <EditorBody {...rest} readOnly={readOnly} />
      </Suspense>
    </div>
  );
}
