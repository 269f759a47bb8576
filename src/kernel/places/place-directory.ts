// The API's own directory of places, which answers where no maps key is set.
import { apiClient } from "../api/api-client";
import type { Place, PlacePrediction } from "./place";

export interface DirectoryPlace extends Omit<Place, "geometry"> {
  latitude: number;
  longitude: number;
}

export async function searchDirectory(text: string): Promise<PlacePrediction[]> {
  return (await apiClient.get<{ data: PlacePrediction[] }>("places", { params: { text } })).data.data;
}

export async function readDirectoryPlace(placeId: string): Promise<Place> {
  const { data } = await apiClient.get<{ data: DirectoryPlace }>(`places/${encodeURIComponent(placeId)}`);
  const { latitude, longitude, ...place } = data.data;
  return { ...place, geometry: { location: { lat: () => latitude, lng: () => longitude } } };
}
