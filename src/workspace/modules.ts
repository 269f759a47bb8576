import { field } from "@/kernel/api/record";

/** The parts of the work for an act, in the order in which they are shown. `eventManagement:modules` names them. */
export const EM_MODULES = [
  "finance",
  "technical",
  "hospitality",
  "catering",
  "travelAndAccommodation",
  "other",
] as const;

export type EmModule = (typeof EM_MODULES)[number];

export const moduleToServer = (module: EmModule): string =>
  module.replaceAll(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);

export const moduleFromServer = (name: unknown): EmModule | undefined =>
  EM_MODULES.find((module) => module === name || moduleToServer(module) === name);

export const emModule = field((name) => moduleFromServer(name) ?? "other");
