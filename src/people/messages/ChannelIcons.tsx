/*
 * Shows an icon and a label for each channel key, with a phone icon for "sms" and the email icon
 * for any other key.
 */
import { Icon } from "@/kit/icons/Icon";
import { useMessagingLabels } from "./useMessagingLabels";

export function ChannelIcons({ channels }: { channels: readonly string[] }) {
  const { channelLabel } = useMessagingLabels();
  return channels.map((channel) => (
    <span key={channel} className="tw:inline-flex tw:items-center tw:gap-1">
      <Icon name={channel === "sms" ? "phone-call" : "email-templates"} size={14} /> {channelLabel(channel)}
    </span>
  ));
}
