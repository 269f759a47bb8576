import type { ComponentType } from "react";
import { lazyPart } from "@/kit/lazy-part";
import type { ListName } from "./lists/plans";

const EventList = lazyPart(async () => (await import("./lists/EventList")).EventList);

interface ListView {
  /** In the address, as `view`. */
  value: string;
  /** A text with its catalogue. */
  label: string;
  Content: ComponentType;
  isOffered: (workspace: { verticals: readonly string[] }) => boolean;
}

const view = (list: ListName, vertical: string): ListView => ({
  value: list.replaceAll("_", "-"),
  label: `eventOps:sections.${list}`,
  Content: () => <EventList isView list={list} />,
  isOffered: ({ verticals }) => verticals.includes(vertical),
});

/** Lists that are views of the Schedule section, at the kinds of event that have them. */
export const SCHEDULE_LISTS = [
  view("photo_ops", "convention"),
  view("autographs", "convention"),
  view("tasting_flights", "food_drink"),
];

/** Those of the Applications section, which film festivals have beside what people propose. */
export const APPLICATION_LISTS = [
  view("films", "film_festival"),
  view("submissions", "film_festival"),
  view("jury", "film_festival"),
];
