interface DownloadCanvasOptions {
  canvasId: string;
  fileName?: string;
  mimeType?: string;
  extension?: string;
}

/** Offers a canvas of the page as an image file; false when there is no such canvas. */
function downloadCanvas({
  canvasId,
  fileName,
  mimeType = "image/png",
  extension = "png",
}: DownloadCanvasOptions): boolean {
  const canvas = document.getElementById(canvasId);
  if (!(canvas instanceof HTMLCanvasElement)) return false;
  const link = document.createElement("a");
  // With this type the browser saves the image instead of showing it.
  link.href = canvas.toDataURL(mimeType).replace(mimeType, "image/octet-stream");
  link.download = fileName || `canvas-${Date.now()}.${extension}`;
  document.body.append(link);
  link.click();
  link.remove();
  return true;
}

export type QrLevel = "L" | "M" | "Q" | "H";

interface DownloadQrCodeOptions {
  value: string;
  /** Of the hidden canvas that the code is drawn on. */
  canvasId?: string;
  fileName?: string;
  size?: number;
  includeMargin?: boolean;
  level?: QrLevel;
  onSuccess?: () => void;
  onError?: () => void;
}

/** Offers a QR code as an image file. It never fails: the outcome goes to `onSuccess` or `onError`. */
export async function downloadQrCode({
  value,
  canvasId = "qr-code-download",
  fileName,
  size = 256,
  includeMargin = true,
  level = "H",
  onSuccess,
  onError,
}: DownloadQrCodeOptions): Promise<void> {
  const canvas = Object.assign(document.createElement("canvas"), { id: canvasId, hidden: true });
  let isSaved;
  try {
    const { toCanvas } = await import("qrcode");
    await toCanvas(canvas, value, { width: size, margin: includeMargin ? 4 : 0, errorCorrectionLevel: level });
    document.body.prepend(canvas);
    isSaved = downloadCanvas({ canvasId, fileName });
  } catch {
    // Also for an empty value, which the encoder refuses.
    isSaved = false;
  }
  canvas.remove();
  (isSaved ? onSuccess : onError)?.();
}
