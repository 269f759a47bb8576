/*
 * Keeps one stack of open layers for the whole page, behind a single keydown listener that is
 * there only while the stack isn't empty. An opening layer goes on top, and Escape calls the top
 * one's close.
 */
import { useEffect, useRef } from "react";
import { isComposingKey } from "./composing";

type Layer = { close: () => void };
const layers: Layer[] = [];

function closeInnermost(event: KeyboardEvent): void {
  if (event.key !== "Escape" || event.defaultPrevented || isComposingKey(event)) return;
  const layer = layers.at(-1);
  if (!layer) return;
  event.preventDefault();
  layer.close();
}

/** Escape closes what opened last, one layer for each press. */
export function useEscape(isOpen: boolean, close: () => void): void {
  // The effect below depends on isOpen alone: a new close function on each draw mustn't move the
  // layer to the top.
  const latest = useRef(close);
  useEffect(() => {
    latest.current = close;
  });
  useEffect(() => {
    if (!isOpen) return;
    const layer = { close: () => latest.current() };
    if (layers.push(layer) === 1) document.addEventListener("keydown", closeInnermost);
    return () => {
      layers.splice(layers.indexOf(layer), 1);
      if (layers.length === 0) document.removeEventListener("keydown", closeInnermost);
    };
  }, [isOpen]);
}
