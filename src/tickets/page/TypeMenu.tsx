/*
 * Builds the context menu of one ticket or table type. The entries depend on the kind and state of
 * the type, and choosing one calls onAction with the action's name and the type; nothing is
 * changed here. Deletion has a component of its own, because it must first learn from the server
 * whether something stands in the way.
 */
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { CustomContextMenu, type MenuItem } from "@/kit/actions/CustomContextMenu";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { MenuEntry, type MenuEntryProps } from "@/kit/actions/Menu";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { Spinner } from "@/kit/status/Spinner";
import type { TicketKind, TicketType } from "../ticket-type";
import { useDeleteBlock } from "./carts";
import { KINDS } from "./kinds";
import { canMarkSoldOut } from "./type-rules";
import type { TypeAction } from "./useTypeActions";

/**
 * The same set of props serves the menu and its delete entry, which needs eventId for its request.
 */
interface TypeMenuProps {
  eventId: string;
  kind: TicketKind;
  type: TicketType;
  onAction: (action: TypeAction, type: TicketType) => void;
}

export function TypeMenu(props: TypeMenuProps) {
  const { kind, type, onAction } = props;
  const { t } = useTranslation("events");
  // The key does double duty as the entry's identity and as the action that is reported, so it has
  // to be a TypeAction.
  const item = (key: TypeAction, label: string, startIcon: IconName): MenuItem => ({
    key,
    label: t(label),
    startIcon,
    onClick: () => onAction(key, type),
  });
  // Exactly one of activate and deactivate is present. Conditions that don't hold leave false
  // behind, which the filter removes. Duplicating is for tickets, and editing the seat map also
  // needs a type that has one.
  const items = [
    type.active
      ? item("deactivate", KINDS[kind].deactivate, "toggle")
      : item("activate", KINDS[kind].activate, "toggle"),
    kind === "ticket" && item("duplicate", "eventTickets.duplicateTicketType", "copy"),
    kind === "ticket" && !!type.seatMapId && item("editSeatMap", "eventTickets.editSeatMap", "all"),
    canMarkSoldOut(type) && item("soldOut", "eventTickets.markAsSoldOut", "ban"),
    { key: "delete", renderItem: () => <DeleteEntry {...props} /> },
  ].filter((one) => one !== false);
  return <CustomContextMenu items={items} name={type.displayName} />;
}

/** Asks the server each time its menu opens, and stays off until it knows that nobody has or holds the type. */
function DeleteEntry({ eventId, kind, type, onAction }: TypeMenuProps) {
  const { t } = useTranslation("events");
  // A failure is looked at before the block, since the block also reads "orders" when the check
  // has failed. The other way round, the tooltip would blame orders that nobody has found.
  const { block, isChecking, failure } = useDeleteBlock(eventId, type.id);
  const reason = failure ? failureMessage(failure) : block && t(KINDS[kind].cannotDelete[block]);
  return (
    <OverlayTrigger tooltip={reason} placement="bottom-end" offsetValue={8}>
      <BlockableEntry
        variant="danger"
        isBlocked={block !== null}
        aria-busy={isChecking}
        startIcon={isChecking ? <Spinner size={16} /> : <Icon name="trash" size={16} />}
        onClick={() => onAction("delete", type)}
      >
        {t(KINDS[kind].delete)}
      </BlockableEntry>
    </OverlayTrigger>
  );
}

/** Keeps `disabled` from the tooltip's trigger, which would wrap the entry in a tab stop of its own. */
const BlockableEntry = ({ isBlocked, ...rest }: MenuEntryProps & { isBlocked: boolean }) => (
  <MenuEntry {...rest} disabled={isBlocked} />
);
