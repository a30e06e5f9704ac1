import type { Route } from '../http';
import type { Pc } from '../pc';
import { cardArt } from './card_art';
import { deliveryRoutes } from './deliveries';
import { gameDataRoutes } from './game_data';
import { missionTemplateRoutes } from './mission_templates';
import { saveRoutes } from './saves';
import { serialRoutes } from './serials';
import { skillIcons } from './skill_icons';
import { visitorRoutes } from './visitors';

/** The services that the save editor asks: serial conversion, save encryption, delivery into the game. */
export function serviceRoutes(pc: Pc): Route[] {
  return [
    ...serialRoutes(pc),
    ...saveRoutes(pc),
    ...deliveryRoutes(pc),
    ...gameDataRoutes(pc),
    skillIcons,
    cardArt,
    ...missionTemplateRoutes(pc),
    ...visitorRoutes(pc),
  ];
}
