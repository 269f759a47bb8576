/** The sections of an act's advance and what each asks for, in their order. `eventAdvancing` names them. */
export const ADVANCE_FIELDS = {
  travel_party: ["members", "party_size", "visa_notes", "passport_nationalities", "notes"],
  arrival_departure: ["arrival", "departure", "notes"],
  ground_transport: ["pickups", "driver", "notes"],
  accommodation: ["hotel", "check_in", "check_out", "rooms", "notes"],
  schedule: ["load_in", "soundcheck", "doors", "set_time", "set_length", "changeover", "curfew"],
  technical: [
    "backline",
    "input_list",
    "stage_plot",
    "monitors_foh",
    "lighting_visuals",
    "video_content",
    "special_effects",
  ],
  hospitality: ["rider", "dietary", "dressing_room"],
  guest_list: ["names", "quota"],
  parking: ["vehicles", "parking_needs"],
  merch: ["sellers", "split", "notes"],
  payment: ["fee", "deposit_status", "balance", "payment_method", "tax_form"],
  contacts: ["day_of_show"],
  content_marketing: ["assets", "approvals", "press"],
} as const;
