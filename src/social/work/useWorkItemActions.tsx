/*
 * Gives the work list what a row can do: open the item, change it at once, or ask for more in a
 * dialog first. Whether a row opens comes from `workItemDestination`; whether an action is offered
 * comes from the user's role and the item's own list of actions. Changes go through
 * `useChangeWorkItem`, and `asked` holds the one dialog that is open with its item. The caller has
 * to render `dialogs`, or assigning and snoozing from the menu show nothing.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { isSocialResponderRole } from "@/kernel/roles/social-sections";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import type { RowAction } from "@/kit/table/RowActions";
import { AssigneePickerModal } from "./AssigneePickerModal";
import { useSocialAccess } from "../frame/useSocialAccess";
import { SnoozeDialog } from "./SnoozeDialog";
import { useChangeWorkItem } from "./useChangeWorkItem";
import { workItemDestination, type WorkItem } from "./work-items";

/** A row's buttons and menu, and the dialogs that they open. */
export function useWorkItemActions(brandId: string) {
  const { t } = useTranslation("socialWork", { keyPrefix: "actions" });
  const { socialRole, isKsStaff } = useSocialAccess();
  const change = useChangeWorkItem(brandId);
  // Keeps the item as it was when the menu was used, so the change carries the `lockVersion` of
  // that moment even if the list is refreshed behind the dialog.
  const [asked, setAsked] = useState<{ action: "assign" | "snooze"; item: WorkItem }>();
  const close = () => setAsked(undefined);
  const navigate = useNavigate();

  // Both have to agree: the role must be one that responds, and the item must list the action in
  // `availableActions`.
  const isOffered = (item: WorkItem, name: string) =>
    isSocialResponderRole(socialRole, isKsStaff) && item.availableActions.includes(name);

  const placeOf = (item: WorkItem) => workItemDestination(item, brandId, socialRole, isKsStaff);

  // Does nothing for an item without a destination, the same test that `canOpen` makes for the
  // table.
  function open(item: WorkItem) {
    const place = placeOf(item);
    if ("to" in place) void navigate(place.to);
  }

  function buttonsOf(item: WorkItem): RowAction<WorkItem>[] {
    const place = placeOf(item);
    const look = { variant: "ghost", size: "sm" } as const;
    // Where the item can't be opened, the reason takes the place of the label on a disabled
    // button, so each reason needs a text under `actions`.
    const opening =
      "to" in place ? (
        <Button as={Link} to={place.to} {...look}>
          {t("open")}
        </Button>
      ) : (
        <Button disabled {...look}>
          {t(place.reason)}
        </Button>
      );
    // `name` is what `availableActions` calls the action and `action` is what the request calls
    // it. They can differ: "mark_done" is sent as "done".
    const button = (name: string, label: string, action: "done" | "reopen"): RowAction<WorkItem> => ({
      type: "button",
      content: t(label),
      buttonProps: look,
      isVisible: () => isOffered(item, name),
      onClick: () => change.start({ action, item }),
    });
    return [
      { type: "node", content: opening },
      // A post to approve is done by itself once it is approved, sent or cancelled, and only then.
      ...(item.kind === "approval"
        ? []
        : [button("mark_done", "markDone", "done"), button("reopen", "reopen", "reopen")]),
    ];
  }

  const menuOf = (item: WorkItem): Actions => [
    isOffered(item, "assign") && {
      label: t(item.assigneeCustomerId ? "reassign" : "assign"),
      onClick: () => setAsked({ action: "assign", item }),
    },
    isOffered(item, "snooze") && { label: t("snooze"), onClick: () => setAsked({ action: "snooze", item }) },
    isOffered(item, "unsnooze") && {
      label: t("unsnooze"),
      onClick: () => change.start({ action: "unsnooze", item }),
    },
  ];

  const dialogs = asked && (
    <>
      {asked.action === "assign" && (
        <AssigneePickerModal
          brandId={brandId}
          assignee={asked.item.assignee}
          onAssign={(assignee) => change({ action: "assign", item: asked.item, assignee })}
          onClose={close}
        />
      )}
      {asked.action === "snooze" && (
        <SnoozeDialog
          itemTitle={asked.item.title}
          onSnooze={(until) => {
            // The dialog closes without waiting for the answer. Assigning differs: there the
            // result of `change` is returned to the modal, and closing is left to it.
            change.start({ action: "snooze", item: asked.item, until });
            close();
          }}
          onClose={close}
        />
      )}
    </>
  );
  return { open, canOpen: (item: WorkItem) => "to" in placeOf(item), buttonsOf, menuOf, dialogs };
}
