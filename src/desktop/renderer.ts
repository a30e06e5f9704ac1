import { runSteps, type Step } from '../shared/steps';

/** The start of the page, in order. Each feature brings its own step. */
const STEPS: readonly Step[] = [];

runSteps(STEPS);
