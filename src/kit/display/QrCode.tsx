import { useEffect, useState } from "react";
import { cn } from "../cn";

export interface QrDrawing {
  value: string;
  /** In squares. */
  side: number;
  path: string;
}

interface QrLook {
  /** Pixels. */
  size?: number;
  ariaLabel: string;
  /** "none" leaves out the quiet zone, for a code that stands on white already. */
  padding?: "default" | "none";
  className?: string;
}

interface QrCodeProps extends QrLook {
  value: string;
}

/** For a page that shows all its codes at once, such as one that is printed. */
export async function drawQrCode(value: string): Promise<QrDrawing> {
  const { create } = await import("qrcode");
  const { size, data } = create(value, { errorCorrectionLevel: "M" }).modules;
  const squares = Array.from(data, (isDark, at) => (isDark ? `M${at % size} ${Math.floor(at / size)}h1v1h-1z` : ""));
  return { value, side: size, path: squares.join("") };
}

/** A QR code. It keeps its place, empty, until the encoder has loaded. */
export function QrCode({ value, ...look }: QrCodeProps) {
  const [code, setCode] = useState<QrDrawing>();
  useEffect(() => {
    let isCurrent = true;
    drawQrCode(value).then(
      (drawn) => isCurrent && setCode(drawn),
      (error: unknown) => value && console.error("Failed to draw a QR code:", error),
    );
    return () => void (isCurrent = false);
  }, [value]);
  return <DrawnQrCode {...look} drawing={code?.value === value ? code : undefined} />;
}

export function DrawnQrCode(props: QrLook & { drawing: QrDrawing | undefined }) {
  const { drawing, size = 160, ariaLabel, padding = "default", className } = props;
  const margin = padding === "none" ? 0 : 4;
  const side = (drawing?.side ?? 1) + 2 * margin;
  return (
    <svg
      role="img"
      aria-label={ariaLabel}
      width={size}
      height={size}
      viewBox={`${-margin} ${-margin} ${side} ${side}`}
      shapeRendering="crispEdges"
      className={cn("tw:max-w-full tw:shrink-0 tw:bg-white", margin > 0 && "tw:rounded-control", className)}
    >
      {drawing && <path d={drawing.path} fill="black" />}
    </svg>
  );
}
