/*
 * Lets the user drop or browse for one file, checks its type and hands it to the caller. Both ways
 * in meet in DropArea's take, which ignores files while the field is off, and go on to
 * FileUploader's take, which refuses a wrong type or calls onFileSelect. The picked file isn't
 * displayed from here: the caller must pass an address back as value, and StoredFile then shows
 * it.
 */
import { FileText } from "lucide-react";
import { useContext, useRef, useState, type DragEvent, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { acceptsFile, type Accept } from "./accepts-file";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { FormFieldContext } from "../form/form-field-context";
import { FormControl } from "../form/FormControl";
import type { IconName } from "../icons/Icon";
import { labelled } from "../values/labelled";
import { UploadOverlay } from "./UploadOverlay";

/** A file on its way, as `useUpload` reports it. */
export interface UploadInProgress {
  uploading?: boolean;
  progress?: number;
  failed?: boolean;
  cancel: () => void;
  retry: () => unknown;
}

export interface FileUploaderProps {
  id?: string;
  title?: string;
  label?: ReactNode;
  subLabel?: ReactNode;
  /** The address of the stored file. */
  value?: string | null;
  /**
   * Wins over the default that filetype gives. With neither this nor filetype "image", no accept
   * is set.
   */
  accept?: Accept;
  /** Said of a file of another type, in place of the usual words. */
  wrongType?: (name: string) => string;
  /** An image is shown, any other file named. */
  filetype?: "image" | "archive";
  placeholderIcon?: IconName;
  placeholderIconSize?: number;
  onFileSelect?: (file: File) => void;
  onRemove?: () => void;
  onBlur?: () => void;
  upload?: UploadInProgress;
  /**
   * Blocks the field as a running upload does, but offers no cancel button, as there is no upload
   * to cancel.
   */
  busy?: boolean;
  disabled?: boolean;
  /**
   * Counts as true when left out, so error shows at once unless the caller passes false. The
   * message about a refused file ignores it.
   */
  touched?: boolean;
  error?: ReactNode;
  className?: string;
  imgClassName?: string;
}

/** The area to drop a file on or browse from. It stores nothing: the kernel's `FileUploader` adds the upload. */
export function FileUploader(props: FileUploaderProps) {
  const { error, touched = true, className, wrongType, onFileSelect, ...rest } = props;
  const { t } = useTranslation();
  // The name of the last refused file. Its message takes precedence over error and stays until an
  // accepted file clears it.
  const [refused, setRefused] = useState<string>();
  const accept = rest.accept ?? (rest.filetype === "image" ? "image/*" : undefined);

  function take(file: File): void {
    // The input's accept attribute only guides the file dialog and has no say over a dropped file,
    // so the type is checked here for both.
    const isAccepted = acceptsFile(file, accept);
    setRefused(isAccepted ? undefined : file.name);
    if (isAccepted) onFileSelect?.(file);
  }

  return (
    <FormControl
      className={className}
      error={refused ? (wrongType?.(refused) ?? t("fileTypeNotAllowed", { name: refused })) : touched && error}
    >
      <DropArea {...rest} accept={accept} onFileSelect={take} />
    </FormControl>
  );
}

function DropArea({
  id,
  title,
  label,
  subLabel,
  value,
  accept,
  filetype,
  placeholderIcon = "export",
  placeholderIconSize = 24,
  onFileSelect,
  onRemove,
  onBlur,
  upload,
  busy = false,
  disabled = false,
  imgClassName,
}: FileUploaderProps) {
  const { t } = useTranslation();
  // Read here, below FormControl, because FileUploader itself renders above it and couldn't see a
  // context set inside it.
  const field = useContext(FormFieldContext);
  const input = useRef<HTMLInputElement>(null);
  const [isDraggedOver, setDraggedOver] = useState(false);
  const isBusy = busy || Boolean(upload?.uploading);
  // Disables the input, ignores drops and hides the replace and remove buttons.
  const isOff = disabled || isBusy;
  const invitation = title ?? t("dropFileOrBrowse");

  // A disabled input doesn't stop a drop on the box around it, hence the isOff check. The file is
  // undefined when dragged text is dropped or the selection is empty.
  const take = (file: File | undefined) => file && !isOff && onFileSelect?.(file);
  // Makes the handler for one drag event. Leaving and dropping both pass false, so the highlight
  // goes in either case.
  const drag = (isOver: boolean) => (event: DragEvent) => {
    // Otherwise the browser would leave the form to show the file.
    event.preventDefault();
    setDraggedOver(isOver && !isOff);
    // Of several dropped files only the first is taken.
    if (event.type === "drop") take(event.dataTransfer.files[0]);
  };

  return (
    <div
      onDragOver={drag(true)}
      onDragLeave={drag(false)}
      onDrop={drag(false)}
      className={cn(
        "tw:relative tw:grid tw:min-h-36 tw:flex-1 tw:place-items-center tw:overflow-hidden tw:rounded-card tw:border tw:bg-canvas tw:transition-colors",
        "tw:outline-offset-2 tw:outline-accent tw:has-[input:focus-visible]:outline-2",
        value ? "tw:border-line" : "tw:border-dashed tw:border-line-strong",
        !isOff && "tw:hover:border-ink-faint",
        disabled && "tw:opacity-60",
        field.error && "tw:border-danger",
        isDraggedOver && "tw:border-accent tw:bg-accent-soft",
      )}
    >
      {value && <StoredFile address={value} isImage={filetype !== "archive"} className={imgClassName} />}
      <input
        ref={input}
        id={id}
        type="file"
        title=""
        data-values={value ? fileNameOf(value) : undefined}
        accept={accept && String(accept)}
        // A label for the id names it; without one its invitation does.
        aria-label={id ? undefined : labelled(typeof label === "string" && label, invitation)}
        aria-describedby={field.describedBy}
        aria-invalid={field.error || undefined}
        disabled={isOff}
        onBlur={onBlur}
        onChange={(event) => {
          // Must come before the reset below, which empties the input's file list.
          take(event.target.files?.[0]);
          // The same file may be chosen again.
          event.target.value = "";
        }}
        className="tw:absolute tw:inset-0 tw:size-full tw:cursor-pointer tw:opacity-0 tw:file:hidden tw:disabled:cursor-not-allowed"
      />
      <UploadOverlay
        className="tw:pointer-events-none tw:[&_button]:pointer-events-auto"
        title={invitation}
        label={label}
        subLabel={subLabel}
        placeholderIcon={placeholderIcon}
        placeholderIconSize={placeholderIconSize}
        hasFile={Boolean(value)}
        uploading={isBusy}
        progress={upload?.progress}
        failed={upload?.failed}
        onCancel={upload?.uploading ? upload.cancel : undefined}
        onRetry={upload?.retry}
      />
      {value && !isOff && (
        <div className="tw:absolute tw:top-2 tw:right-2 tw:flex tw:gap-1.5">
          <Button variant="tertiary" size="xs" tabIndex={-1} onClick={() => input.current?.click()}>
            {t("replaceFile")}
          </Button>
          {onRemove && (
            <Button
              variant="tertiary"
              size="xs"
              aria-label={t("removeFile")}
              onClick={() => {
                // Focus moves first, because this button disappears once the caller clears value,
                // and keyboard focus would be lost with it.
                input.current?.focus();
                onRemove();
              }}
            >
              {t("remove")}
            </Button>
          )}
        </div>
      )}
    </div>
  );
}

/**
 * Drops the query and hash, then keeps the last path segment: "/files/press-kit.zip?v=2" gives
 * "press-kit.zip". An address that ends in a slash gives an empty string.
 */
const fileNameOf = (address: string) => address.split(/[?#]/)[0]?.split("/").at(-1);

function StoredFile({ address, isImage, className }: { address: string; isImage: boolean; className?: string }) {
  // Holds the address that failed, not a flag, so a new address is tried as an image again without
  // a reset.
  const [broken, setBroken] = useState<string>();
  const name = fileNameOf(address);
  // Everything but an "archive" is tried as an image first, even when filetype is left out. If it
  // can't be loaded, the file's name is shown instead.
  if (isImage && broken !== address) {
    const look = cn("tw:max-h-56 tw:max-w-full tw:object-contain", className);
    return <img src={address} alt={name} onError={() => setBroken(address)} className={look} />;
  }
  return (
    <span className="tw:flex tw:max-w-full tw:min-w-0 tw:items-center tw:gap-2 tw:px-4 tw:text-ink-soft">
      <FileText aria-hidden size={20} className="tw:shrink-0" />
      <span className="tw:truncate">{name}</span>
    </span>
  );
}
