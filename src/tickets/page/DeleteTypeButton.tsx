/*
 * Draws a delete button that opens `DeleteTypeDialog` when `useDeleteBlock` gives no block. A
 * block disables the button and, once the check is over, a tooltip says why.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { useDeleteBlock } from "./carts";
import { DeleteTypeDialog, type DeleteTypeDialogProps } from "./DeleteTypeDialog";
import { KINDS } from "./kinds";

/** Deletes a type from outside its row's menu, by the same rule. */
export function DeleteTypeButton(props: Omit<DeleteTypeDialogProps, "onClose">) {
  const { t } = useTranslation("events");
  const { block, isChecking, failure } = useDeleteBlock(props.eventId, props.type.id);
  // The dialog is mounted only while this is true, so each opening starts without the last
  // attempt's error.
  const [isAsking, setAsking] = useState(false);
  const { noun, cannotDelete } = KINDS[props.kind];
  // Any block other than `cart` gets the inactive text. That text is computed with no block too,
  // but then the tooltip stays off.
  const reason = block === "cart" ? t(cannotDelete.cart) : t("eventTickets.deleteInactive", { type: t(noun) });
  // A failed check has its own message, which wins over the reason.
  const help = failure ? failureMessage(failure) : reason;
  return (
    <div className="tw:mr-auto tw:-ml-2">
      <OverlayTrigger
        tooltip={block && !isChecking ? <span className="tw:whitespace-pre-line">{help}</span> : undefined}
        placement="top-start"
        offsetValue={8}
      >
        <Button
          variant="ghost"
          disabled={block !== null}
          startIcon={<Icon name="trash" size={16} />}
          className="tw:px-2 tw:enabled:text-danger"
          onClick={() => setAsking(true)}
        >
          {t("eventTickets.deleteButton")}
        </Button>
      </OverlayTrigger>
      {isAsking && <DeleteTypeDialog {...props} onClose={() => setAsking(false)} />}
    </div>
  );
}
