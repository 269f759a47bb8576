/*
 * Lists events with a button each that puts the event on the website. A press goes through
 * `attachEvent`, and once that succeeds the id joins `added`, so the button changes without
 * waiting for the caller's `isListed` to catch up.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { labelled } from "@/kit/values/labelled";
import { useSiteEventMutations } from "./useSiteEventMutations";
import { EventLine, type ListedEvent } from "./EventLine";

interface EventChoicesProps {
  brandId: string;
  siteId: string;
  events: ListedEvent[];
  /** Whether the website lists an event already, as far as is known. */
  isListed: (eventId: string) => boolean;
}

/** Events that can be put on the website, one press each. */
export function EventChoices({ brandId, siteId, events, isListed }: EventChoicesProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "otherBrands.eventsDialog" });
  const { attachEvent } = useSiteEventMutations(brandId, siteId);
  const [added, setAdded] = useState<string[]>([]);
  // The id is recorded only after the write has succeeded. The empty second handler keeps a
  // failure from becoming an unhandled rejection, and the button can then be pressed again. Ids
  // are strings in the list but numbers in the request, hence `Number` here and in the comparison
  // that finds the loading button.
  const add = (id: string) =>
    void attachEvent({ shop_product_id: Number(id) }).then(
      () => setAdded((ids) => [...ids, id]),
      () => {},
    );
  return (
    <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
      {events.map((event) => {
        const isAdded = added.includes(event.id) || isListed(event.id);
        return (
          <li key={event.id}>
            <EventLine event={event}>
              <Button
                variant="tertiary"
                size="sm"
                aria-label={labelled(t(isAdded ? "added" : "add"), event.name)}
                disabled={isAdded}
                isLoading={attachEvent.pendingInput?.shop_product_id === Number(event.id)}
                onClick={() => add(event.id)}
              >
                {t(isAdded ? "added" : "add")}
              </Button>
            </EventLine>
          </li>
        );
      })}
    </ul>
  );
}
