/*
 * Keeps the drawing last asked for apart from the outcome last received, and derives the preview
 * from both. Each open stores a new object, which reruns the effect; its cleanup aborts the
 * earlier request and releases its file.
 */
import { useEffect, useState } from "react";
import { eventPreview, type TicketDesignPdf } from "@/tickets/ticket-design-service";

interface Drawing {
  designId: string | null;
}

/** The event's ticket as the server draws it. Only the drawing that was last asked for is ever shown. */
export function useEventTicketPreview(eventId: string) {
  const [asked, setAsked] = useState<Drawing>();
  const [outcome, setOutcome] = useState<{ of: Drawing; pdf?: TicketDesignPdf; error?: unknown }>();

  useEffect(() => {
    if (!asked) return undefined;
    const stop = new AbortController();
    const drawn = eventPreview(eventId, asked.designId, stop.signal);
    drawn.then(
      (pdf) => stop.signal.aborted || setOutcome({ of: asked, pdf }),
      (error: unknown) => stop.signal.aborted || setOutcome({ of: asked, error }),
    );
    return () => {
      stop.abort();
      // Also runs after the PDF has arrived, when aborting changes nothing but the URL still has
      // to be released.
      drawn.then(({ url }) => URL.revokeObjectURL(url)).catch(() => {});
    };
  }, [eventId, asked]);

  // Compared by identity: asking for the same design again makes a new object, so the old outcome
  // no longer counts.
  const current = outcome?.of === asked ? outcome : undefined;
  return {
    preview: asked && { ...asked, pdf: current?.pdf, error: current?.error, isDrawing: !current },
    open: (designId: string | null = null) => setAsked({ designId }),
    close: () => setAsked(undefined),
  };
}
