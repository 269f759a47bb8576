/*
 * Tries one list of items in several menus, each with its own order number as context. The first
 * and last items show the two kinds of effect: opening a dialog and changing the printed choice.
 * The dialog holds a menu too, which tests one floating layer inside another.
 */
import { useState } from "react";
import { ActionsMenu } from "./ActionsMenu";
import { BaseModal } from "../dialogs/BaseModal";
import { Button } from "./Button";
import { CustomContextMenu, type MenuItem } from "./CustomContextMenu";

export default function MenuExample() {
  const [chosen, setChosen] = useState("nothing");
  const [isOpen, setOpen] = useState(false);
  // Handlers get the context of the menu they were chosen in: "Resend tickets" in the first one
  // prints "resend A-1042".
  const items: MenuItem<string>[] = [
    { key: "edit", label: "Edit", startIcon: "edit", onClick: () => setOpen(true) },
    { key: "resend", label: "Resend tickets", startIcon: "send", onClick: (order) => setChosen(`resend ${order}`) },
    { key: "refund", label: "Refund", startIcon: "refund", disabled: true, tooltip: "This order was free." },
    { key: "cancel", label: "Cancel order", startIcon: "trash", variant: "danger", onClick: () => setChosen("cancel") },
  ];
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
      <CustomContextMenu items={items} context="A-1042" />
      <ActionsMenu items={items} context="A-1043" />
      <output>Chosen: {chosen}</output>
      <BaseModal isOpen={isOpen} onClose={() => setOpen(false)} title="Edit order" size="sm">
        <CustomContextMenu items={items} context="A-1044" trigger={<Button variant="tertiary">In a dialog</Button>} />
      </BaseModal>
    </div>
  );
}
