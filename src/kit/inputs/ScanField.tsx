import { ScanQrCode, X } from "lucide-react";
import { useEffect, useEffectEvent, useId, useRef, useState, type Ref } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { isComposingKey } from "../browser/composing";
import { FormControl } from "../form/FormControl";
import { Input } from "./Input";
import { selectOnEnter } from "./select-on-enter";

export interface ScanFieldProps {
  /** Such as "Scan a code or enter a name". */
  label: string;
  value: string;
  onChange: (text: string) => void;
  /** A code from the camera or a handheld scanner, or what was typed before Enter. */
  onEnter: (text: string) => void;
  disabled?: boolean;
  /** The camera goes on reading under an open dialog, which asks nothing. */
  readsUnderDialog?: boolean;
  /** For a field that is drawn anew and shall go on with its camera. */
  camera?: CameraState & { onChange: (change: Partial<CameraState>) => void };
  ref?: Ref<HTMLInputElement>;
}

export interface CameraState {
  isOpen: boolean;
  /** It may still be held before the camera, and doesn't count again. */
  lastCode: string;
}

/** Scanning and typing in one field: handheld scanners type each code and press Enter. */
export function ScanField(props: ScanFieldProps) {
  const { label, value, onChange, onEnter, disabled, readsUnderDialog, camera, ref } = props;
  const { t } = useTranslation("common", { keyPrefix: "scanField" });
  const id = useId();
  const [isCameraOpen, setCameraOpen] = useState(camera?.isOpen ?? false);
  // The connection may be gone once the camera is wanted.
  useEffect(() => void loadScanner().catch(() => {}), []);
  useEffect(() => {
    const takeScan = (event: KeyboardEvent) => catchTyping(event, document.getElementById(id));
    document.addEventListener("keydown", takeScan);
    addEventListener("blur", leavePreview);
    return () => {
      document.removeEventListener("keydown", takeScan);
      removeEventListener("blur", leavePreview);
    };
  }, [id]);
  const entered = useRef("");
  const box = useRef<HTMLDivElement>(null);

  const cameraLabel = t(isCameraOpen ? "closeCamera" : "openCamera");
  return (
    <div ref={box} className="tw:flex tw:flex-col tw:gap-3">
      <FormControl label={label} htmlFor={id}>
        <div className="tw:flex tw:items-center tw:gap-2">
          <Input
            ref={ref}
            id={id}
            className="tw:grow"
            value={value}
            disabled={disabled}
            autoComplete="off"
            autoCapitalize="off"
            autoCorrect="off"
            spellCheck={false}
            enterKeyHint="search"
            // The phone's keyboard would cover what the camera has found.
            inputMode={isCameraOpen ? "none" : undefined}
            onChange={({ target }) => onChange(target.value)}
            onKeyDown={(event) => {
              if (event.key !== "Enter" || isComposingKey(event)) return;
              entered.current = event.currentTarget.value;
              onEnter(entered.current);
              // The next code replaces one that nothing was found for.
              selectOnEnter(event);
            }}
            // It still does after a click into the field, by which browsers set the cursor. Another click lets them.
            onClick={({ currentTarget }) => {
              if (currentTarget.value === entered.current) setTimeout(() => currentTarget.select());
              entered.current = "";
            }}
          />
          {!!navigator.mediaDevices && (
            <Button
              variant="tertiary"
              size="icon"
              aria-label={cameraLabel}
              title={cameraLabel}
              aria-expanded={isCameraOpen}
              startIcon={isCameraOpen ? <X size={18} /> : <ScanQrCode size={18} />}
              onClick={() => {
                setCameraOpen(!isCameraOpen);
                camera?.onChange({ isOpen: !isCameraOpen, lastCode: "" });
                // Whether somebody may pass stands below the picture, which on a phone is below the screen.
                if (!isCameraOpen && !camera) setTimeout(() => box.current?.scrollIntoView());
              }}
            />
          )}
        </div>
      </FormControl>
      {isCameraOpen && (
        <CameraScanner
          isPaused={disabled}
          readsUnderDialog={readsUnderDialog}
          lastCode={camera?.lastCode}
          onCode={(code) => {
            camera?.onChange({ lastCode: code });
            onEnter(code);
          }}
        />
      )}
    </div>
  );
}

const TAKES_TYPING =
  "input:not([type=checkbox], [type=radio]), textarea, select, [contenteditable=true], [role=menu], [role=listbox]";

/** A handheld scanner would otherwise type into the last pressed button, and press that again with its Enter. */
function catchTyping({ key, target, ctrlKey, metaKey, altKey }: KeyboardEvent, field: HTMLElement | null): void {
  if (key.length > 1 || key === " " || ctrlKey || metaKey || altKey) return;
  const dialog = document.querySelector("[aria-modal=true]");
  const isElsewhere = target instanceof Element && target.closest(TAKES_TYPING);
  if (isElsewhere || (dialog && !dialog.contains(field))) return;
  if (field instanceof HTMLInputElement) {
    field.focus();
    field.select();
  }
}

/** Whoever has pressed on the preview of a badge would otherwise scan into that. */
function leavePreview(): void {
  setTimeout(() => {
    const { activeElement } = document;
    if (!(activeElement instanceof HTMLIFrameElement && activeElement.srcdoc)) return;
    activeElement.blur();
    // Safari leaves it only for the window.
    window.focus();
  });
}

async function loadScanner() {
  const { default: QrScanner } = await import("qr-scanner");
  // Its worker comes with the first engine.
  const engine = await QrScanner.createQrEngine();
  if (engine instanceof Worker) engine.terminate();
  return QrScanner;
}

/** A code counts again once it has been out of sight for this long. */
const OUT_OF_SIGHT_MS = 2000;

interface CameraScannerProps extends Pick<ScanFieldProps, "readsUnderDialog"> {
  isPaused?: boolean;
  lastCode?: string;
  onCode: (code: string) => void;
}

/** Stays open from one code to the next. */
function CameraScanner({ isPaused, readsUnderDialog, lastCode = "", onCode }: CameraScannerProps) {
  const { t } = useTranslation("common", { keyPrefix: "scanField" });
  const video = useRef<HTMLVideoElement>(null);
  const [hasFailed, setHasFailed] = useState(false);
  const lastSeen = useRef({ code: lastCode, at: Infinity });

  const read = useEffectEvent((code: string) => {
    const { current: last } = lastSeen;
    const isStillThere = code === last.code && Date.now() - last.at < OUT_OF_SIGHT_MS;
    // An open question, such as "Let them through anyway?", is about whom it names, and not about the next in the queue.
    const isCovered = !readsUnderDialog && !!video.current?.closest("[inert]");
    if (!isStillThere && (isPaused || isCovered)) return;
    lastSeen.current = { code, at: Date.now() };
    if (isStillThere || !code) return;
    navigator.vibrate?.(60);
    onCode(code);
  });
  useEffect(() => {
    let isClosed = false;
    let close = () => {};
    async function start() {
      const QrScanner = await loadScanner();
      if (isClosed || !video.current) return;
      const scanner = new QrScanner(video.current, ({ data }) => read(data.trim()), {
        highlightScanRegion: true,
        returnDetailedScanResult: true,
      });
      close = () => scanner.destroy();
      await scanner.start();
      lastSeen.current.at = Date.now();
    }
    start().catch(() => setHasFailed(true));
    return () => {
      isClosed = true;
      close();
    };
  }, []);

  if (hasFailed) return <p role="alert">{t("noCamera")}</p>;
  return (
    <div className="tw:relative tw:aspect-4/3 tw:max-h-[35dvh] tw:overflow-hidden tw:rounded-card tw:bg-ink">
      <video ref={video} muted playsInline aria-label={t("picture")} className="tw:size-full tw:object-cover" />
    </div>
  );
}
