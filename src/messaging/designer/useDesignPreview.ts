/*
 * Asks the server to render the email and keeps the last good HTML on show. The input is turned
 * into a string key, debounced, and joined with the state of the designs and brand guidelines to
 * form the query key, so a change in any of them fetches again. Results are copied into local
 * state, which outlives a change of key.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { guidelinesQuery } from "@/brands/brand-guidelines";
import { apiClient } from "@/kernel/api/api-client";
import { id, readAnswer, record } from "@/kernel/api/record";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { hasOwnBlocks, type EmailDesignDocument } from "../design-document";
import { messagingKeys, messagingPath, toMessagingBody, useDesignList } from "../hub/messaging-api";

const PREVIEW_DEBOUNCE_MS = 400;

/** A design by itself, or content and the design that it goes into. */
export type PreviewInput = { eventId?: string | number | null } & (
  | { kind: "document"; document: EmailDesignDocument }
  | { kind: "content"; content: EmailDesignDocument; document?: EmailDesignDocument | null; designId?: string | null }
);

const Render = record({ html: id });
export const isEmpty = (input: PreviewInput) =>
  !hasOwnBlocks(input.kind === "content" ? input.content : input.document);

/** The server's render. The last good one stays while a newer one loads, and when that fails. */
export function useDesignPreview(brandId: string, input: PreviewInput, { enabled = true, preheader = "" } = {}) {
  // A saved design or brand kit changes the render of the same input.
  const [designs, guidelines] = [useDesignList(brandId), useQuery(guidelinesQuery(brandId))];
  const look = [designs.data?.map(({ id, version, isDefault }) => [id, version, isDefault]), guidelines.data];
  // A query also counts as fetched after it failed, so a failed list doesn't block the preview.
  const isLookKnown = designs.isFetched && guidelines.isFetched;
  // Compares input by content, as callers may pass a new object on each render.
  const wanted = JSON.stringify([input, preheader]);
  const settled = useDebouncedValue({ input, preheader, key: wanted }, PREVIEW_DEBOUNCE_MS, wanted);
  const render = useQuery({
    queryKey: messagingKeys.render(brandId, settled.key + JSON.stringify(look), settled.preheader),
    async queryFn({ signal }) {
      const body = { ...toMessagingBody(settled.input), preheader: settled.preheader };
      return readAnswer(Render, await apiClient.post(messagingPath(brandId, "render"), body, { signal })).html;
    },
    enabled: enabled && !!brandId && isLookKnown && !isEmpty(settled.input),
    staleTime: 300_000,
    retry: 1,
  });
  const [html, setHtml] = useState(render.data ?? null);
  // A new key has no data at first, so `html` keeps the older render until an answer arrives. The
  // comparison stops this update during render from looping.
  if (render.data !== undefined && render.data !== html) setHtml(render.data);
  // Refreshing starts with the edit itself, while the debounce is still waiting and no request has
  // been sent.
  return {
    html,
    isRefreshing: wanted !== settled.key || !isLookKnown || render.isFetching,
    isError: render.isError && !render.isFetching,
    retry: () => void render.refetch(),
  };
}
