/*
 * Turns a link's kind and path into its address and shows that with a button to copy it. The text
 * on the page and the text for the clipboard are the same `address`, so they can't differ.
 */
import { useTranslation } from "react-i18next";
import type { LinkPage } from "@/kernel/link-pages";
import { linkAddressOf } from "@/kernel/shareable-address";
import { Clipboard } from "@/kit/actions/Clipboard";
import { Callout } from "@/kit/status/Callout";

/** The address of a link that was just made. It is shown this once. */
export function ShareLinkMadeNotice({ kind, path }: { kind: LinkPage; path: string }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "logistics.links" });
  const address = linkAddressOf(kind, path);
  return (
    <Callout iconName="tick-circle">
      <p>{t("madeOnce")}</p>
      <p className="tw:flex tw:items-start tw:gap-2">
        <span className="tw:min-w-0 tw:wrap-anywhere">{address}</span>
        <Clipboard text={address} tooltipText={t("copy")} copiedTooltipText={t("copied")} />
      </p>
    </Callout>
  );
}
