import { Suspense } from "react";
import { loadTexts } from "@/i18n/config";
import { Skeleton } from "@/kit/status/Skeleton";
import { lazyPart } from "@/kit/lazy-part";
import type { DesignMode, EmailDesignDocument } from "../design-document";
import { useMessagingScope } from "../use-messaging-access";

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

export async function fetchDesigner() {
  const [{ Designer }] = await Promise.all([import("./Designer"), loadTexts(["emailDesigner"])]);
  return Designer;
}
const Designer = lazyPart(fetchDesigner);

/** The block builder for emails, templates and designs. It loads its own code and texts. */
export function DesignEditor(props: DesignEditorProps) {
  const { brandName } = useMessagingScope();
  return (
    <Suspense
      fallback={
        <div aria-busy>
          <Skeleton className="tw:h-[calc(var(--designer-height,clamp(480px,72dvh,860px))+51px)] tw:w-full" />
        </div>
      }
    >
      <Designer {...props} brandName={props.brandName ?? brandName} />
    </Suspense>
  );
}
