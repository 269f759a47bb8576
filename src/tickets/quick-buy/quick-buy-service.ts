/*
 * Lists, saves and deletes a brand's quick-buy links and fetches their QR codes, with each address
 * built on `linksPath`. The list's cache key starts from the same path. `saveLink` creates or
 * updates depending on whether the form's values carry an id.
 */
import { queryOptions } from "@tanstack/react-query";
import type { QueryParams } from "@/kernel/api/address";
import { apiClient } from "@/kernel/api/api-client";
import { ShownFailure } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { readWhole } from "@/kernel/api/whole-list";
import { keyOfPath } from "@/kernel/cache/refresh";
import { saveBlob } from "@/kernel/downloads/save-file";
import type { Attempt } from "@/kernel/form/useWrite";
import {
  QuickBuyLink,
  toQuickBuyLinkAttributes,
  toUpdateAttributes,
  type QuickBuyLinkFormValues,
} from "./quick-buy-link";

export const linksPath = (brandId: string) => `brand/${brandId}/quick-buy-links`;

/** All of a brand's links, or those of one of its events. */
export const linksQuery = (brandId: string, eventId?: string) =>
  queryOptions({
    queryKey: [...keyOfPath(linksPath(brandId)), { eventId }],
    // `readWhole` calls `ask` for each stretch of the list, with pages of 100. The event id is set
    // after `place` is spread, so a paging parameter can't replace it.
    async queryFn({ signal }) {
      const ask = (place?: QueryParams) =>
        apiClient.get(linksPath(brandId), { params: { ...place, event_id: eventId }, signal });
      const links = await readWhole({ of: QuickBuyLink, mayBeLeftOut: true, pageSize: 100, ask });
      // Holds the list to one event even if the answer contains others; without an `eventId` each
      // link stays.
      return links.filter((link) => !eventId || link.eventId === eventId);
    },
  });

export async function saveLink(
  brandId: string,
  { values, saved }: Record<"values" | "saved", QuickBuyLinkFormValues>,
  attempt: Attempt,
) {
  const path = linksPath(brandId);
  const changes = toUpdateAttributes(saved, values);
  // An edit that changes nothing ends here without a request. A new link has an empty id and goes
  // on to the POST.
  if (values.id && !Object.keys(changes).length) return;
  const answer = await (values.id
    ? apiClient.patch(`${path}/${values.id}`, { data: { attributes: changes } }, attempt)
    : apiClient.post(
        path,
        { data: { type: "quick_buy_link", attributes: toQuickBuyLinkAttributes(values) } },
        attempt,
      ));
  // A successful status isn't enough: an answer without `data` rejects, so it can't pass for a
  // saved link.
  if (!readRecord(answer.data).data)
    throw new ShownFailure(`Quick-buy link ${values.id ? "update" : "create"} response did not include a link`);
}

export const deleteLink = (brandId: string, linkId: string) => apiClient.delete(`${linksPath(brandId)}/${linkId}`);

export type QrFormat = "png" | "svg";

const fetchQrBlob = async (brandId: string, linkId: string, format: QrFormat) =>
  (await apiClient.get<Blob>(`${linksPath(brandId)}/${linkId}/qr`, { params: { format }, responseType: "blob" })).data;

/** The code as a `data:` address: nothing has to be released, and the drawing never shares the dashboard's origin. */
export const qrImageQuery = (brandId: string, linkId: string) =>
  queryOptions({
    queryKey: ["quick-buy-qr", linkId],
    // The SVG text is percent-encoded, since a character such as `#` in a colour would otherwise
    // end the address early.
    queryFn: async () =>
      `data:image/svg+xml,${encodeURIComponent(await (await fetchQrBlob(brandId, linkId, "svg")).text())}`,
  });

export const downloadQr = async (brandId: string, { id, code }: QuickBuyLink, format: QrFormat) =>
  saveBlob(await fetchQrBlob(brandId, id, format), `quick-buy-${code}.${format}`);
