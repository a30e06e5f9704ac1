import { writeYaml } from '../../src/desktop/editor/yaml/yaml_document';
import type { Route } from '../http';
import type { Pc } from '../pc';
import { MISSION_SETS } from '../sample_data/game_data/missions';

const finishedMission = () => ({
  status: 'completed',
  objectives: { talk_to_contact: { status: 'Completed_PostFinished' } },
});

/** The sample game's mission sets as a finished game writes them. Those of the newest add-on are not in yet. */
function templates(): string {
  const sets = [...MISSION_SETS[0], ...MISSION_SETS[4]].map(({ key, missions }) => [
    key,
    { status: 'completed', missions: Object.fromEntries(missions.map((name) => [name, finishedMission()])) },
  ]);
  return writeYaml(Object.fromEntries(sets));
}

/** The hosted mission templates. Fault: `mission-templates.missing`. */
export function missionTemplateRoutes({ faults }: Pc): Route[] {
  return [
    ({ path }) => {
      if (path !== '/templates/missions.yaml') return undefined;
      if (faults.strike('mission-templates.missing')) return { status: 404, body: 'Not found' };
      return { headers: { 'Content-Type': 'text/yaml' }, body: templates() };
    },
  ];
}
