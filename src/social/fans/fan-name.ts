interface Named {
  name?: string | null;
  username?: string | null;
}

export const fanName = (fan: Named | null | undefined, unknown: string): string =>
  fan?.name || (fan?.username ? `@${fan.username}` : unknown);
