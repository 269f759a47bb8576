import type { ComponentType, ReactNode } from "react";
import { loadTexts } from "@/i18n/config";

type Loaded = { SignedInLayer: ComponentType<{ children: ReactNode }> } | { failure: unknown };

let arrived: Loaded | undefined;

export const loadedFrame = (): Loaded | undefined => arrived;

/** Fetches the signed-in frame together with its texts. */
export const loadFrame = (): Promise<Loaded> =>
  Promise.all([import("./SignedInLayer"), loadTexts(["nav", "whatsNew"])]).then(
    ([module]) => (arrived = module),
    (failure: unknown) => ({ failure }),
  );
