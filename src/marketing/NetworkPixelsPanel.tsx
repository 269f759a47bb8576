/*
 * Imports tracking pixels from pasted snippets and shows the saved ones in a tab per platform,
 * with the tracking methods that each platform has. An import is checked against the event's and
 * the brand's pixels before it is posted. Both writes then put the changed list straight into the
 * query cache through `show`, and name the same path to be refreshed. The open tab is derived from
 * the user's choice and the saved rows, so it needs no effect to stay in step with them.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureMessage, failureStatus } from "@/kernel/api/failures";
import { contentOf, parse } from "@/kernel/api/record";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { Textarea } from "@/kit/inputs/Textarea";
import { LoadState } from "@/kit/status/LoadState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { detectPixelPlatform, PIXEL_PLATFORMS, platformNameOf } from "./pixel-snippets";
import { importProblemOf, inheritedPixelsQuery, pixelsPath, pixelsQuery, NetworkPixel } from "./pixels/network-pixels";

/**
 * Platforms without `methods` are left out, so the hint under the field doesn't name them.
 */
const NETWORKS = Object.values(PIXEL_PLATFORMS).flatMap((platform) => (platform?.methods ? [platform.name] : []));
/**
 * Matched by position with a platform's `methods`: the first is labelled `pageView`, the second
 * `checkoutStart`, the third `purchaseCompletion`. Reordering either list changes what the labels
 * say, and a fourth method would need a fourth entry here.
 */
const MOMENTS = ["pageView", "checkoutStart", "purchaseCompletion"];

/** The pixels of a brand, or of one of its events, for every network but Meta. Each change is saved at once. */
export function NetworkPixelsPanel({ brand, eventId }: { brand: { id: string }; eventId?: string }) {
  const { t } = useTranslation("events", { keyPrefix: "networkPixels" });
  const id = useId();
  const client = useQueryClient();
  const [snippet, setSnippet] = useState("");
  const [error, setError] = useState<string>();
  // Undefined until a tab is picked or a snippet is imported; until then the first saved pixel
  // decides which tab is open.
  const [chosen, setChosen] = useState<string>();

  const path = pixelsPath(brand.id, eventId);
  // Kept whole because `show` writes to this same `queryKey`; with another key the change wouldn't
  // reach `saved`.
  const query = pixelsQuery(path);
  const saved = useQuery(query);
  // Fetched only for an event, as a brand inherits from nobody. While there is no data the list is
  // empty, so the note about the brand's pixels is hidden.
  const brandPixels = useQuery({ ...inheritedPixelsQuery(brand.id, eventId), enabled: !!eventId }).data ?? [];
  // Rows of the platform "facebook" are dropped here, so they get neither a tab nor a box below.
  const pixels = saved.data?.pixels.filter(({ platform }) => platform !== "facebook") ?? [];
  /** The change stays on screen even if the list can't be read again. */
  const show = (rows: NetworkPixel[]) => client.setQueryData(query.queryKey, { pixels: rows });

  const create = useWrite({
    async write({ platform, pixelId = "", baseCode }: ReturnType<typeof detectPixelPlatform>, attempt) {
      const { data } = await apiClient.post(
        path,
        { data: { pixel_id: pixelId, platform, pixel_code: baseCode } },
        attempt,
      );
      // The platform and id that were sent override those parsed from the answer, so the new row
      // is sure to fall under the tab opened next.
      show([...pixels, { ...parse(NetworkPixel, contentOf(data)), platform, pixelId }]);
      setChosen(platform);
      setSnippet("");
    },
    refreshes: { path },
    success: t("imported"),
  });
  // Deletes by `id`, or by `pixelId` if `id` is empty. With `id` "7" and `pixelId` "abc", a 404
  // for "7" leads to a second try with "abc". Any other failure, or a row that has only one of the
  // two, is rejected at once, and the row stays in the list.
  const remove = useWrite({
    async write(pixel: NetworkPixel) {
      // The key is encoded because a slash or question mark in it would otherwise change the
      // address.
      const removeBy = (key: string) => apiClient.delete(`${path}/${encodeURIComponent(key)}`);
      // The platform knows some pixels only by the network's id.
      await removeBy(pixel.id || pixel.pixelId).catch((failure) =>
        pixel.id && pixel.pixelId && failureStatus(failure) === 404 ? removeBy(pixel.pixelId) : Promise.reject(failure),
      );
      // Compared by identity, so another row with equal values isn't removed along with it.
      show(pixels.filter((one) => one !== pixel));
    },
    refreshes: { path },
    success: t("deleteSuccess"),
    confirm: ({ platform }) => ({
      title: t("removeConfirmTitle", { platform: platformNameOf(platform) }),
      message: t("removeConfirmBody"),
      confirmLabel: t("removeConfirm"),
      tone: "danger",
    }),
  });

  function importSnippet() {
    // Setting the result even when there is no problem clears the message of an earlier attempt.
    const problem = importProblemOf(snippet, { pixels, brandPixels }, t);
    setError(problem);
    if (problem) return;
    // The failure is claimed because this handler tells of it itself, under the field. The snippet
    // is cleared only after a successful post, so it is still there for another try.
    create(detectPixelPlatform(snippet)).catch((failure) => {
      claimFailure(failure);
      setError(failureMessage(failure, t("saveFailed")));
    });
  }

  // The user's choice wins, then the first saved pixel's platform. With neither it is undefined,
  // and no tabs are drawn.
  const open = chosen ?? pixels[0]?.platform;
  // A set gives one tab per platform in order of first appearance: rows of a, b, a with c open
  // give a, b, c. Adding the open platform keeps its tab after its last pixel is removed, with the
  // text for an empty platform below it.
  const platforms = new Set([...pixels.map(({ platform }) => platform), ...(open ? [open] : [])]);
  const shown = pixels.filter(({ platform }) => platform === open);

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <FormControl label={t("snippet")} htmlFor={id} hint={NETWORKS.join(comma())} error={error}>
        <Textarea
          id={id}
          rows={5}
          spellCheck={false}
          className="tw:font-mono tw:text-xs"
          value={snippet}
          onChange={({ target }) => {
            setSnippet(target.value);
            setError(undefined);
          }}
        />
      </FormControl>
      <Button fitContent data-confirms variant="tertiary" isLoading={create.isPending} onClick={importSnippet}>
        {t("import")}
      </Button>
      {brandPixels.length > 0 && (
        <p className="tw:text-sm tw:text-ink-soft">
          {t("fromBrand", {
            pixels: brandPixels.map(({ platform, pixelId }) => `${platformNameOf(platform)} ${pixelId}`).join(comma()),
          })}
        </p>
      )}
      <LoadState of={saved}>
        {() =>
          open && (
            <>
              <TabsGroup
                aria-label={t("networks")}
                tabs={[...platforms].map((value) => ({ value, label: platformNameOf(value) }))}
                selectedValue={open}
                onChange={(value) => setChosen(value)}
              />
              {shown.length ? (
                <ul className="tw:flex tw:flex-col tw:gap-3">
                  {shown.map((pixel) => (
                    <PixelBox key={pixel.pixelId} pixel={pixel} onRemove={() => remove.start(pixel)} />
                  ))}
                </ul>
              ) : (
                <p className="tw:text-ink-soft">{t("emptyPlatformPixels", { platform: platformNameOf(open) })}</p>
              )}
            </>
          )
        }
      </LoadState>
      {remove.dialog}
    </div>
  );
}

/**
 * One saved pixel. Removal is handed to the panel, which owns the confirmation dialog and the
 * list.
 */
function PixelBox({ pixel, onRemove }: { pixel: NetworkPixel; onRemove: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "networkPixels" });
  // A platform missing from the table has no methods, and the section about them is then left out.
  const methods = PIXEL_PLATFORMS[pixel.platform]?.methods;
  return (
    <li className="tw:rounded-control tw:border tw:border-line tw:p-3">
      <div className="tw:flex tw:items-center tw:gap-2">
        <p className="tw:min-w-0 tw:grow tw:wrap-anywhere">
          <span className="tw:text-ink-soft">{t("pixelId")}</span>{" "}
          <span className="tw:font-medium">{pixel.pixelId}</span>
        </p>
        <Button
          variant="ghost"
          size="icon-compact"
          aria-label={labelled(t("removeConfirm"), pixel.pixelId)}
          startIcon={<Icon name="trash" />}
          onClick={onRemove}
        />
      </div>
      {methods && (
        <div className="tw:mt-1 tw:text-sm tw:text-ink-soft">
          <p className="tw:font-medium">{t("availableTrackingMethods")}</p>
          {methods.map((method, index) => (
            <p key={method}>
              <code className="tw:text-xs tw:text-ink">{method}</code> · {t(MOMENTS[index]!)}
            </p>
          ))}
        </div>
      )}
    </li>
  );
}
