/*
 * Puts a confirmation in front of detaching an event, using the write that `useSiteEventMutations`
 * offers. The caller has to render the returned `dialog`, or the question that `remove` waits for
 * is never seen. A refusal ends there, with nothing sent.
 */
import { useTranslation } from "react-i18next";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import type { SiteEvent } from "../sites/site-records";
import { useSiteEventMutations } from "./useSiteEventMutations";
import { useSiteEventName } from "./SiteEventLine";

/** Takes an event off the website, once the user agrees in `dialog`. */
export function useRemoveEvent(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events" });
  const nameOf = useSiteEventName();
  const { detachEvent } = useSiteEventMutations(brandId, siteId);
  const { confirm, dialog } = useConfirm();
  async function remove(event: SiteEvent) {
    const request = { title: t("removeConfirm", { name: nameOf(event) }), confirmLabel: t("removeAction") };
    if (await confirm({ ...request, tone: "danger" })) detachEvent.start(event.shopProductId);
  }
  return { remove, dialog };
}
