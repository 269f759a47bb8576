import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { useDesksLabels } from "./useDesksLabels";

interface OpenDeskButtonsProps {
  /** Left out where the desk is open already. */
  onOpen?: () => void;
  /** Starts a link for the desk. */
  onShare?: () => void;
}

/** For a section that has a desk: works it on this device, or shares it. */
export function OpenDeskButtons({ onOpen, onShare }: OpenDeskButtonsProps) {
  const { t } = useDesksLabels();
  return (
    <div className="tw:flex tw:flex-wrap tw:gap-2" data-walkthrough="em-open-desk">
      {onShare && (
        <Button variant="tertiary" startIcon={<Icon name="link" />} onClick={onShare}>
          {t("openDesk.shareLink")}
        </Button>
      )}
      {onOpen && (
        <Button variant="tertiary" startIcon={<Icon name="check-in" />} onClick={onOpen}>
          {t("openDesk.open")}
        </Button>
      )}
    </div>
  );
}
