import type { DesignMode, EmailDesignDocument } from "./design-document";

export interface DesignEditorProps {
  /** Null for a new document. One that is handed in later becomes a step that the user can undo. */
  value: EmailDesignDocument | null;
  onChange?: (document: EmailDesignDocument) => void;
  mode?: DesignMode;
  readOnly?: boolean;
  brandId: string;
  brandName?: string;
  purpose?: "marketing" | "service";
  /** The design that content goes into. Without it the editor reads the one of `designId`, or the brand's default. */
  design?: EmailDesignDocument | null;
  designId?: string | null;
  /** The event whose details the preview shows. */
  eventId?: string | number | null;
  preheader?: string;
  onStartFromTemplate?: () => void;
  onAskOrin?: () => void;
}

/** The block builder for emails, templates and designs. It loads its own code and texts. */
export function DesignEditor(_props: DesignEditorProps) {
  return null;
}
