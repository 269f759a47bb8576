/*
 * Fetches the signed-in frame, its texts and its icons in parallel and keeps the loaded module, so
 * that later callers can read it synchronously instead of waiting on a promise.
 */
import type { ComponentType, ReactNode } from "react";
import { loadTexts } from "@/i18n/config";
import { loadIcons } from "@/kit/icons/Icon";
import { noteTypeface } from "@/kernel/frame/typeface";

type Loaded = { SignedInLayer: ComponentType<{ children: ReactNode }> } | { failure: unknown };

/**
 * Stays undefined after a failed load, which resolves to a `failure`.
 */
let arrived: Loaded | undefined;

export const loadedFrame = (): Loaded | undefined => arrived;

/** Fetches the signed-in frame together with its texts and icons. */
export const loadFrame = (): Promise<Loaded> =>
  Promise.all([import("./SignedInLayer"), loadTexts(["nav", "whatsNew"]), loadIcons()]).then(
    ([module]) => {
      noteTypeface();
      return (arrived = module);
    },
    (failure: unknown) => ({ failure }),
  );
