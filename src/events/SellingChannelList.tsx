// The list of selling channels, for an event's card and a brand's. Its texts are in the "aiAssistantSales" catalogue.
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Badge, type BadgeProps } from "@/kit/badges/Badge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Callout } from "@/kit/status/Callout";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { toSafeAddress } from "@/kit/values/web-address";
import { loadProblemOf, type Platform } from "./selling-channels";

/**
 * The list never looks into a channel, so its type is left to the caller. The rows come straight
 * from mapping over `children`, which must therefore set a key on what it returns.
 */
interface SellingChannelListProps<Channel> {
  of: Loadable<Channel[]>;
  /**
   * Only adds the notice for reading. The caller has to leave the actions out of its rows.
   */
  canManage: boolean;
  /**
   * Stands above the rows, which stay in place when a change fails.
   */
  changeErrorMessage: string | undefined;
  /** A `SellingChannelRow`. */
  children: (channel: Channel) => ReactNode;
}

export function SellingChannelList<Channel>(props: SellingChannelListProps<Channel>) {
  const { of: channels, canManage, changeErrorMessage, children } = props;
  const { t } = useTranslation("aiAssistantSales");
  // Only a failure with nothing loaded replaces the whole list, notices included. If a later load
  // fails, the earlier rows go on to `LoadState`.
  if (channels.isError && !channels.data) {
    const { key, canRetry, isNotAvailableYet } = loadProblemOf(channels.error);
    // Trying again is offered only where the problem allows it; otherwise the text stands alone,
    // as information if the feature isn't available yet and as an error if not.
    if (canRetry) return <RetryPanel message={t(key)} isRetrying={channels.isFetching} onRetry={channels.refetch} />;
    return <Callout iconName={isNotAvailableYet ? "info" : "error-circle"}>{t(key)}</Callout>;
  }
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {!canManage && <Callout iconName="info">{t("readOnly")}</Callout>}
      {changeErrorMessage && (
        <Callout role="alert" iconName="error-circle">
          {changeErrorMessage}
        </Callout>
      )}
      <LoadState of={channels} empty={<p className="tw:text-sm tw:text-ink-soft">{t("empty")}</p>}>
        {(rows) => (
          <ul className="tw:divide-y tw:divide-line tw:rounded-control tw:border tw:border-line">
            {rows.map(children)}
          </ul>
        )}
      </LoadState>
    </div>
  );
}

interface SellingChannelRowProps {
  channel: Platform;
  status: Pick<BadgeProps, "text" | "variant">;
  note?: string;
  /** Its action. */
  children?: ReactNode;
}

/**
 * A list item, so it belongs inside the list above. The picture is hidden from screen readers
 * because the name stands beside it as text.
 */
export const SellingChannelRow = ({ channel, status, note, children }: SellingChannelRowProps) => (
  <li className="tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:p-3">
    <InlineAvatar
      name={channel.platformName}
      imageUrl={toSafeAddress(channel.platformLogo)}
      size={32}
      shape="rounded"
      ariaHidden
    />
    <div className="tw:min-w-0 tw:grow tw:basis-40">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:font-medium">
        {channel.platformName}
        <Badge size="small" {...status} />
      </div>
      {note && <p className="tw:text-sm tw:text-ink-soft">{note}</p>}
    </div>
    {children}
  </li>
);
