import type { Origin } from "../email-template-service";

/** Where the origin's pages are in the dashboard. */
export const sectionPathOf = ({ type, id }: Origin) => `/${type === "brand" ? "brand" : "event"}/${id}`;

/** Where the API keeps one of the origin's lists. */
export const relationshipOf = ({ type, id }: Origin, name: string) => `${type}/${id}/relationships/${name}`;
