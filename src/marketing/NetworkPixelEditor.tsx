/*
 * Takes a pasted advertising snippet, works out its network and pixel id, posts it, and lists the
 * stored pixels with a delete button on each. One path, chosen by whether an event is given,
 * serves the read, the post and the delete. Both mutations end by invalidating the list's query,
 * so the rows on screen come from the server and not from a local edit. The snippet and its error
 * are local state: typing clears the error, and a successful import clears the snippet.
 */
import { useMutation, useQuery, useQueryClient } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { getSafeServerMessage } from "@/kernel/api/http-errors";
import { notifySuccess, reportApiError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import { Textarea } from "@/kit/inputs/Textarea";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import {
  detectPixel,
  PIXEL_NETWORKS,
  toNetworkPixel,
  type NetworkPixel,
  type SavedPixel,
} from "./pixels/network-pixels";

/**
 * A platform that isn't in `PIXEL_NETWORKS` shows its raw value, so its row and its removal
 * question still have a name.
 */
const nameOf = ({ platform }: NetworkPixel) =>
  PIXEL_NETWORKS.find(({ value }) => value === platform)?.label ?? platform;

/** The advertising pixels of a brand, or of one of its events; every change is saved at once. */
export function NetworkPixelEditor({ brand, eventId }: { brand: { id: string }; eventId?: string }) {
  const { t } = useTranslation("events", { keyPrefix: "networkPixels" });
  const id = useId();
  const client = useQueryClient();
  const { confirm, dialog } = useConfirm();
  const [snippet, setSnippet] = useState("");
  const [error, setError] = useState("");

  const path = eventId ? `events/${eventId}/pixels` : `organizations/${brand.id}/pixels`;
  // The event's id is part of the key, so the brand's own list (where it is undefined) and the
  // list of each event are cached apart.
  const queryKey = ["network-pixels", brand.id, eventId];
  const pixels = useQuery({
    queryKey,
    queryFn: async () => {
      // Each level may be absent: an answer without pixels becomes an empty list and doesn't
      // throw.
      const { data } = await apiClient.get<{ data?: { attributes?: { pixels?: SavedPixel[] } } }>(path);
      return (data.data?.attributes?.pixels ?? []).map(toNetworkPixel);
    },
  });
  const refresh = () => client.invalidateQueries({ queryKey });
  const adding = useMutation({
    mutationFn: ({ platform, pixelId }: Omit<NetworkPixel, "id">) =>
      apiClient.post(path, { data: { platform, pixel_id: pixelId, pixel_code: snippet.trim() } }),
    // Returning the promise keeps `isPending` on until the list has been asked for again, so the
    // button stays busy and the text goes only after that.
    onSuccess: () => refresh().then(() => setSnippet("")),
    // The snippet is left in place, so it can be corrected or sent again below the message.
    onError: (failure) => setError(getSafeServerMessage(failure, t("saveFailed"))),
  });
  const removing = useMutation({
    mutationFn: (pixel: NetworkPixel) => apiClient.delete(`${path}/${pixel.id}`),
    onSuccess: () => refresh().then(() => notifySuccess(t("deleteSuccess"))),
    // A removal belongs to no field, so its failure becomes a notice and leaves the snippet's
    // error alone.
    onError: (failure) => reportApiError(failure),
  });

  // Nothing is sent unless a pixel is recognised. Unrecognised text that contains `fbq(` gets the
  // message about Meta, other text the general one.
  function add() {
    const pixel = detectPixel(snippet);
    if (pixel) adding.mutate(pixel);
    else setError(t(snippet.includes("fbq(") ? "metaManagedElsewhere" : "platformDetectionFailed"));
  }
  // The mutation starts only after a confirmed answer; otherwise the row stays as it is.
  async function remove(pixel: NetworkPixel) {
    const question = { title: t("removeConfirmTitle", { platform: nameOf(pixel) }), message: t("removeConfirmBody") };
    if (await confirm({ ...question, confirmLabel: t("removeConfirm"), tone: "danger" })) removing.mutate(pixel);
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <FormControl
        label={t("snippet")}
        htmlFor={id}
        hint={PIXEL_NETWORKS.map(({ label }) => label).join(", ")}
        error={error}
      >
        <Textarea
          id={id}
          rows={5}
          spellCheck={false}
          className="tw:font-mono tw:text-xs"
          value={snippet}
          onChange={({ target }) => {
            setSnippet(target.value);
            setError("");
          }}
        />
      </FormControl>
      <Button fitContent variant="tertiary" disabled={!snippet.trim()} isLoading={adding.isPending} onClick={add}>
        {t("import")}
      </Button>
      <LoadState of={pixels} empty={null}>
        {(rows) => (
          <ul className="tw:divide-y tw:divide-line tw:rounded-control tw:border tw:border-line">
            {rows.map((pixel) => (
              <li key={pixel.id} className="tw:flex tw:items-center tw:gap-3 tw:py-1.5 tw:pr-1.5 tw:pl-3">
                <span className="tw:font-medium">{nameOf(pixel)}</span>
                <code className="tw:grow tw:truncate tw:text-xs tw:text-ink-soft">{pixel.pixelId}</code>
                <Button
                  variant="ghost"
                  size="icon-compact"
                  aria-label={t("removeConfirm")}
                  disabled={removing.isPending}
                  startIcon={<Icon name="trash" />}
                  onClick={() => remove(pixel)}
                />
              </li>
            ))}
          </ul>
        )}
      </LoadState>
      {dialog}
    </div>
  );
}
