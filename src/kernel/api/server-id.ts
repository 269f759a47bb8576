/** The server's ids are numbers, where one record names another. One that isn't is sent as it is. */
export function toServerId(id: string | null | undefined): number | string | null {
  if (!id) return null;
  return /^\d{1,15}$/.test(id) ? Number(id) : id;
}
