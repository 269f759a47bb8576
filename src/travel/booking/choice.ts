import type { FlightLeg } from "./flights";
import type { FoundHotel, HotelRate, TravelMoney } from "./hotels";
import type { Fare } from "./travel-client";

/** The offer that the team goes for: a rate of a hotel, or a fare of a flight. */
export interface TravelChoice {
  offerRef: string;
  total: TravelMoney;
  stay?: { hotel: FoundHotel; rate: HotelRate; room: string };
  flight?: { legs: FlightLeg[]; fare: Fare };
}
