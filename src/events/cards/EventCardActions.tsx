/*
 * Draws the buttons along the foot of an event card and the menu beside them. EventCardActions
 * takes the buttons and menu items ready-made from offer; CardButton renders a page button as a
 * link and turns the others into clickable buttons through buttonEntries, the same function that
 * builds menu entries.
 */
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { ActionsMenu } from "@/kit/actions/ActionsMenu";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { cn } from "@/kit/cn";
import type { EventCardButtonDescriptor } from "./card-buttons";
import { buttonEntries } from "./card-menu";
import type { EventCardOffer } from "../useEventActions";

export function EventCardActions({ event, offer }: { event: EventListItem; offer: EventCardOffer }) {
  const { t } = useTranslation("events");
  const { primaryButton, secondaryButton } = offer.buttons;
  // Made only beside a second button; otherwise the menu gets no trigger from here.
  const dots = secondaryButton && (
    <Button
      variant="tertiary"
      size="sm"
      aria-label={t("common:more")}
      className="tw:px-2"
      startIcon={<Icon name="dots" />}
    />
  );
  return (
    <div className="tw:@container tw:relative tw:flex tw:gap-2">
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:gap-2">
        <CardButton event={event} button={primaryButton} />
        {secondaryButton && <CardButton event={event} button={secondaryButton} />}
      </div>
      {!offer.hideDeleteButton && <ActionsMenu items={offer.menuItems} trigger={dots} />}
    </div>
  );
}

function CardButton({ event, button }: { event: EventListItem; button: EventCardButtonDescriptor }) {
  const { t } = useTranslation("events");
  const navigate = useNavigate();
  // In a container narrower than 240px the first child is hidden, unless it is the only one: the
  // icon gives way to the label. The container is the outer div of EventCardActions.
  const withoutIcon = "tw:@max-[240px]:[&>:first-child:not(:last-child)]:hidden";
  const look = {
    variant: "tertiary",
    size: "sm",
    className: cn("tw:grow tw:grid-cols-[repeat(3,auto)] tw:justify-center tw:px-2", withoutIcon),
    startIcon: button.icon && <Icon name={button.icon} size={14} />,
  } as const;
  if (!button.component)
    return (
      <Button {...look} as={Link} to={button.path} state={{ eventData: event }}>
        {button.label}
      </Button>
    );
  // The door app yields two buttons labelled by store, so its own label would be lost without the
  // line above them.
  return (
    <>
      {button.component === "DownloadScanrook" && (
        <p className="tw:w-full tw:text-xs tw:text-ink-soft">{button.label}</p>
      )}
      {buttonEntries("button", button, t, (path) => void navigate(path)).map(({ key, label, onClick }) => (
        <Button key={key} {...look} onClick={onClick}>
          {label}
        </Button>
      ))}
    </>
  );
}
