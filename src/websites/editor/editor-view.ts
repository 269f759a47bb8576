import { createContext, use } from "react";
import type { SiteThemeTokens } from "../page/theme-tokens";

/** What the editor's frame shares with its panels and its canvas, beside the panels' props. */
interface EditorView {
  /** The page on the canvas. */
  pageId: string | undefined;
  selectPage: (pageId: string) => void;
  openPageSettings: (pageId: string) => void;
  /** Unsaved tokens that the canvas shows in place of the site's. */
  previewTokens: SiteThemeTokens | undefined;
  setPreviewTokens: (tokens: SiteThemeTokens | undefined) => void;
  /** Whether the user may save and delete the brand's themes: on an event's website, the server's to say. */
  canManagePresets: boolean;
  /** Where the chosen section's tools stand while the inspector covers the canvas. */
  toolsPlace: HTMLElement | null;
}

export const EditorViewContext = createContext<EditorView | null>(null);

export function useEditorView(): EditorView {
  const view = use(EditorViewContext);
  if (!view) throw new Error("useEditorView is for the pieces of the website editor.");
  return view;
}

/** The type of drag data that holds the address of a picture from the media panel. The canvas takes it. */
export const MEDIA_DRAG_TYPE = "application/x-site-media";
