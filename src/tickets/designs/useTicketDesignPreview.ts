/*
 * Keeps a server-drawn PDF in step with a design being edited, and owns the object URLs of the
 * PDFs. Each change cancels the pending timer or request before a new one starts.
 */
import { useEffect, useState } from "react";
import { designPreview, type TicketDesignPdf } from "../ticket-design-service";
import type { TicketDesignDocument } from "./design-document";

const PREVIEW_DELAY_MS = 600;

export interface TicketDesignPreview {
  pdf: TicketDesignPdf | null;
  isDrawing: boolean;
  error: unknown;
}

/** Has the server draw a document after each pause. The last PDF stays until the next has come. */
export function useTicketDesignPreview(
  brandId: string,
  document: TicketDesignDocument | null,
  eventId: string | null,
): TicketDesignPreview {
  const json = document && JSON.stringify(document);
  // Names one request. It changes in the same render as the inputs, so isDrawing is true during
  // the delay as well.
  const asked = `${brandId} ${eventId} ${json}`;
  const [outcome, setOutcome] = useState<{ of?: string; pdf: TicketDesignPdf | null; error: unknown }>({
    pdf: null,
    error: null,
  });

  useEffect(() => {
    if (!json) return undefined;
    const stop = new AbortController();
    async function draw(design: TicketDesignDocument) {
      try {
        const pdf = await designPreview(brandId, design, eventId, stop.signal);
        // A PDF that comes too late never reaches the state, so its URL has to be freed here.
        if (stop.signal.aborted) URL.revokeObjectURL(pdf.url);
        else setOutcome({ of: asked, pdf, error: null });
      } catch (error) {
        // Recording the failed request ends isDrawing, while the previous PDF stays on show.
        if (!stop.signal.aborted) setOutcome(({ pdf }) => ({ of: asked, pdf, error }));
      }
    }
    const timer = setTimeout(() => void draw(JSON.parse(json)), PREVIEW_DELAY_MS);
    return () => {
      clearTimeout(timer);
      stop.abort();
    };
  }, [brandId, json, eventId, asked]);

  const { pdf, error } = outcome;
  // Frees a URL once another PDF replaces it or the component unmounts.
  useEffect(() => (pdf ? () => URL.revokeObjectURL(pdf.url) : undefined), [pdf]);

  return { pdf, error, isDrawing: !!json && outcome.of !== asked };
}
