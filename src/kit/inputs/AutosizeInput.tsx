/*
 * Measures the text on a canvas in the input's own font and sets the width of a wrapper around the
 * input from it. The result is held between the two limits, and an empty input gets a width of its
 * own.
 */
import { useMergeRefs } from "@floating-ui/react";
import { useLayoutEffect, useRef, useState } from "react";
import { cn } from "../cn";
import { Input, type InputProps } from "./Input";

interface AutosizeInputProps extends Omit<InputProps, "value"> {
  value: string;
  minWidthWhenEmpty?: number;
  minWidth?: number;
  maxWidth?: number;
  /** Stands in where the input's own font can't be read. */
  measureFont?: string;
  wrapperClassName?: string;
}

/**
 * One canvas context shared by all these inputs, made at the first measuring.
 */
let surface: CanvasRenderingContext2D | null | undefined;

function textWidth(text: string, input: HTMLInputElement, fallbackFont: string): number {
  surface ??= document.createElement("canvas").getContext("2d");
  // Without a canvas, a rough 14 pixels a letter.
  if (!surface) return text.length * 14;
  const { font, letterSpacing } = getComputedStyle(input);
  surface.font = font || fallbackFont;
  // Spacing counts between letters: five letters at 2px add 8. The value "normal" is no number and
  // counts as 0.
  const spacing = (Number.parseFloat(letterSpacing) || 0) * (text.length - 1);
  const frame = (input.parentElement?.offsetWidth ?? 0) - input.offsetWidth;
  return Math.ceil(surface.measureText(text).width + spacing) + 8 + frame;
}

/** An input as wide as its text. */
export function AutosizeInput({
  value,
  minWidthWhenEmpty = 160,
  minWidth = 48,
  maxWidth = 220,
  measureFont = "500 24px Inter",
  wrapperClassName,
  ref,
  ...rest
}: AutosizeInputProps) {
  const input = useRef<HTMLInputElement>(null);
  const attach = useMergeRefs([input, ref]);
  const [measured, setMeasured] = useState(0);

  // Runs before the browser paints, so the old width doesn't flash up. Fonts that finish loading
  // later change the text's width, hence the second look.
  useLayoutEffect(() => {
    const measure = () => input.current && setMeasured(textWidth(value, input.current, measureFont));
    measure();
    const events = ["loadingdone", "loadingerror"];
    for (const type of events) document.fonts?.addEventListener(type, measure);
    return () => events.forEach((type) => document.fonts?.removeEventListener(type, measure));
  }, [value, measureFont]);

  // With the default limits, 300 measured gives 220, 20 gives 48, and no text gives 160.
  const width = value ? Math.min(maxWidth, Math.max(minWidth, measured)) : minWidthWhenEmpty;
  return (
    <div style={{ width }} className={cn("tw:max-w-full", wrapperClassName)}>
      <Input {...rest} ref={attach} value={value} />
    </div>
  );
}
