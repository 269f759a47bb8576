import type { ReactNode } from "react";
import type { Event } from "@/kernel/events/event";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { useNewMessageActions } from "./hub/campaign-service";
import { useEventMessagingAccess } from "./use-messaging-access";

/** Begins an email to those of one of an event's groups who agreed to hear from the organiser. */
export function EmailGroupButton({ event, group, children }: { event: Event; group: string; children: ReactNode }) {
  const { hasAccess } = useEventMessagingAccess();
  const { blank, isPending } = useNewMessageActions(event.owner.id, event.id);
  return (
    hasAccess && (
      <Button startIcon={<Icon name="send" />} isLoading={isPending} onClick={() => blank("email", { group })}>
        {children}
      </Button>
    )
  );
}
